import { useRouter } from 'expo-router';

/** Back, or Home if a notification has opened the app here. */
export function useLeave(): () => void {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace('/'));
}
