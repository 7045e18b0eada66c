import { useNavigation, useRouter } from 'expo-router';

/**
 * Opens a page of the app's root. One that lies behind this page comes back into view instead, so
 * that pages which lead to each other don't pile up on the way back.
 */
export function useOpenPage() {
  const router = useRouter();
  const navigation = useNavigation();
  return (pathname: '/bcg' | '/bcg-invite', params: Record<string, string> = {}) => {
    const isBehind = navigation.getState()?.routes.some(({ name }) => `/${name}` === pathname);
    const open = isBehind ? router.dismissTo : router.push;
    open({ pathname, params });
  };
}
