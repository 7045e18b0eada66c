import { createContext, type PropsWithChildren, use } from 'react';
import {
  type EdgeInsets,
  SafeAreaInsetsContext,
  useSafeAreaInsets,
} from 'react-native-safe-area-context';

const PhoneInsets = createContext<EdgeInsets | null>(null);

/** For pages below something that already leaves room for the status bar. */
export function ClearAbove({ isClear = true, children }: PropsWithChildren<{ isClear?: boolean }>) {
  const insets = useSafeAreaInsets();
  return (
    <PhoneInsets value={usePhoneInsets()}>
      <SafeAreaInsetsContext value={isClear ? { ...insets, top: 0 } : insets}>
        {children}
      </SafeAreaInsetsContext>
    </PhoneInsets>
  );
}

/** The room that the phone's bars take. Also for what such a page opens over the whole screen. */
export function usePhoneInsets(): EdgeInsets {
  const insets = useSafeAreaInsets();
  return use(PhoneInsets) ?? insets;
}

/** For all that such a page opens over the whole screen. */
export function WholeScreen({ children }: PropsWithChildren) {
  return (
    <SafeAreaInsetsContext value={usePhoneInsets()}>
      <PhoneInsets value={null}>{children}</PhoneInsets>
    </SafeAreaInsetsContext>
  );
}
