import { AppState } from 'react-native';

/** Also reports when something covers the app, such as the notification shade. */
export function onWindowFocusChange(handler: (isFocused: boolean) => void): () => void {
  const subscriptions = [
    AppState.addEventListener('blur', () => handler(false)),
    AppState.addEventListener('focus', () => handler(true)),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}
