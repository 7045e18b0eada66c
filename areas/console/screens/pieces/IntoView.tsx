import { type ReactNode, useContext, useRef } from 'react';
import { View } from 'react-native';

import { ScrollTo } from '@/ui/Screen';

/** Comes into view by itself when it opens, as what it was opened from may be longer than the screen. */
export function IntoView({ children }: { children: ReactNode }) {
  const scrollTo = useContext(ScrollTo);
  const isShown = useRef(false);
  return (
    <View
      onLayout={({ nativeEvent }) => {
        if (!isShown.current) scrollTo(nativeEvent.layout.y);
        isShown.current = true;
      }}
    >
      {children}
    </View>
  );
}
