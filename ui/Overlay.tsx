import { useEffect, useEffectEvent, useState } from 'react';
import { Modal, type ModalProps } from 'react-native';

import { onBackAction } from '@/platform/touch/backAction';
import { rememberFocus } from '@/platform/touch/focus';
import { DoublePressShield } from './DoublePressShield';
import { IsClearOfKeyboard } from './KeyboardSpace';

interface OverlayProps extends ModalProps {
  onRequestClose?: () => void;
}

/** What covers the whole screen. The phone's way back closes it, and so does a browser's. */
export function Overlay({ visible = true, onRequestClose, children, ...others }: OverlayProps) {
  const close = useEffectEvent(() => onRequestClose?.());
  // A phone tells the modal itself, and nobody else.
  useEffect(() => (visible ? onBackAction(() => close()) : undefined), [visible]);
  return (
    <Modal visible={visible} onRequestClose={onRequestClose} {...others}>
      <FocusReturn />
      {/* What keeps clear of the keyboard around it does nothing for it. */}
      <IsClearOfKeyboard value={false}>{children}</IsClearOfKeyboard>
      <DoublePressShield />
    </Modal>
  );
}

/** Is there for as long as what covers the screen, and before a field in it takes the focus. */
function FocusReturn() {
  const [giveFocusBack] = useState(rememberFocus);
  useEffect(() => giveFocusBack, [giveFocusBack]);
  return null;
}
