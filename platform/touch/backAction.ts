import { BackHandler } from 'react-native';

/** Runs the handler in place of the back action; the newest one counts. Returns the function that ends it. */
export function onBackAction(handler: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    handler();
    return true;
  });
  return () => subscription.remove();
}
