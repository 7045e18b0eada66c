import { useEffect, useEffectEvent, useState } from 'react';
import { Modal, type ModalProps } from 'react-native';

import { onBackAction } from '@/platform/touch/backAction';
import { rememberFocus } from '@/platform/touch/focus';
import { WholeScreen } from './ClearAbove';
import { DoublePressShield } from './DoublePressShield';
import { useIsSeen } from './IsShown';
import { IsClearOfKeyboard } from './KeyboardSpace';
import { TopLayerPlace } from './TopLayer';
import { useReducedMotion } from './useReducedMotion';

interface OverlayProps extends ModalProps {
  onRequestClose?: () => void;
}

/**
 * Covers the whole screen. The phone's or browser's back action closes it. It hides while another page is
 * open, such as one that a notification leads to.
 */
export function Overlay({
  visible: isOpen = true,
  onRequestClose,
  animationType,
  children,
  ...others
}: OverlayProps) {
  const isCalm = useReducedMotion();
  const visible = useIsSeen() && isOpen;
  const close = useEffectEvent(() => onRequestClose?.());
  // On phones only the modal itself hears of the back action.
  useEffect(() => (visible ? onBackAction(() => close()) : undefined), [visible]);
  return (
    <Modal
      visible={visible}
      animationType={isCalm && animationType === 'slide' ? 'fade' : animationType}
      onRequestClose={onRequestClose}
      {...others}
    >
      <WholeScreen>
        <FocusReturn />
        {/* A KeyboardSpace around the overlay doesn't move it. */}
        <IsClearOfKeyboard value={false}>{children}</IsClearOfKeyboard>
        <DoublePressShield />
        <TopLayerPlace />
      </WholeScreen>
    </Modal>
  );
}

/** Must mount before any field of the overlay takes the focus, to know where to return it. */
function FocusReturn() {
  const [giveFocusBack] = useState(rememberFocus);
  useEffect(() => giveFocusBack, [giveFocusBack]);
  return null;
}
