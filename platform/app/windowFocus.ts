import { AppState } from 'react-native';

/** Also tells when something lies over the app while it stays in front, such as the notifications. */
export function onWindowFocusChange(handler: (isFocused: boolean) => void): () => void {
  const subscriptions = [
    AppState.addEventListener('blur', () => handler(false)),
    AppState.addEventListener('focus', () => handler(true)),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}
