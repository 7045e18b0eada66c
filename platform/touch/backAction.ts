import { BackHandler } from 'react-native';

/** Replaces the back action; the newest handler wins. Returns the function that removes it. */
export function onBackAction(handler: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    handler();
    return true;
  });
  return () => subscription.remove();
}
