import { Children, type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';

import { holdsSidewaysScroll } from './sidewaysScroll';
import { spacing } from './theme';

interface RevealingRowProps extends ScrollViewProps {
  /** Which of the children is chosen: it comes into sight, with a part of the one before it. */
  chosen: number;
  children: ReactNode;
}

/** One row that scrolls sideways when it is longer than the screen. */
export function RevealingRow({ chosen, children, ...row }: RevealingRowProps) {
  const scroller = useRef<ScrollView>(null);
  const lefts = useRef<Record<number, number>>({});
  const reveal = (index: number) =>
    scroller.current?.scrollTo({ x: Math.max(0, (lefts.current[index] ?? 0) - spacing.huge) });
  useEffect(() => reveal(chosen), [chosen]);
  return (
    <ScrollView
      ref={scroller}
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      {...holdsSidewaysScroll}
      {...row}
    >
      {Children.toArray(children).map((child, index) => (
        <View
          key={index}
          onLayout={({ nativeEvent }) => {
            lefts.current[index] = nativeEvent.layout.x;
            if (index === chosen) reveal(index);
          }}
        >
          {child}
        </View>
      ))}
    </ScrollView>
  );
}
