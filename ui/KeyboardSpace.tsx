import { createContext, type ReactNode, useContext } from 'react';
import { KeyboardAvoidingView, type StyleProp, type ViewStyle } from 'react-native';

/** Whether a parent already leaves room for the keyboard. */
export const IsClearOfKeyboard = createContext(false);

interface KeyboardSpaceProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Leaves room for the keyboard. One inside another does nothing, or the room would be doubled. */
export function KeyboardSpace({ style, children }: KeyboardSpaceProps) {
  return (
    <KeyboardAvoidingView behavior="padding" enabled={!useContext(IsClearOfKeyboard)} style={style}>
      <IsClearOfKeyboard value={true}>{children}</IsClearOfKeyboard>
    </KeyboardAvoidingView>
  );
}
