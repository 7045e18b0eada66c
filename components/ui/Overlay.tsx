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
  // Before a field inside takes the focus.
  const [giveFocusBack] = useState(rememberFocus);
  useEffect(() => giveFocusBack, [giveFocusBack]);
  const close = useEffectEvent(() => onRequestClose?.());
  // A phone tells the modal itself, and nobody else.
  useEffect(() => (visible ? onBackAction(() => close()) : undefined), [visible]);
  return (
    <Modal visible={visible} onRequestClose={onRequestClose} {...others}>
      {/* What keeps clear of the keyboard around it does nothing for it. */}
      <IsClearOfKeyboard value={false}>{children}</IsClearOfKeyboard>
      <DoublePressShield />
    </Modal>
  );
}
