import { createContext, type ReactNode, useContext } from 'react';
import { KeyboardAvoidingView, type StyleProp, type ViewStyle } from 'react-native';

/** Whether something around already keeps clear of the keyboard. */
export const IsClearOfKeyboard = createContext(false);

interface KeyboardSpaceProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Ends where the keyboard begins. Two within each other would first leave its place free twice. */
export function KeyboardSpace({ style, children }: KeyboardSpaceProps) {
  return (
    <KeyboardAvoidingView behavior="padding" enabled={!useContext(IsClearOfKeyboard)} style={style}>
      <IsClearOfKeyboard value={true}>{children}</IsClearOfKeyboard>
    </KeyboardAvoidingView>
  );
}
