import { createContext, useContext, useRef } from 'react';
import { View, type ViewProps } from 'react-native';

export type Show = (part: View, atTop?: boolean) => void;

/** Scrolls the surrounding `Scroller` as far as needed to show a part of it, or until it is at the top. */
export const ShowPart = createContext<Show>(() => {});

/** Comes into view by itself when it opens, as the button for it may be at the lower edge. */
export function IntoView(props: ViewProps) {
  const showPart = useContext(ShowPart);
  const part = useRef<View>(null);
  const isShown = useRef(false);
  return (
    <View
      ref={part}
      collapsable={false}
      onLayout={() => {
        if (!isShown.current && part.current) showPart(part.current);
        isShown.current = true;
      }}
      {...props}
    />
  );
}
