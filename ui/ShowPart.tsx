import { createContext, type RefObject, useCallback, useContext, useRef } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  View,
  type ViewProps,
} from 'react-native';

import { spacing } from './theme';

type Show = (part: View, atTop?: boolean) => void;

/** Scrolls the surrounding page as far as needed to show a part of it, or until it is at the top. */
export const ShowPart = createContext<Show>(() => {});

/** What a page that scrolls gives to its content as `ShowPart`. It has to report its scrolling. */
export function useShowPart(scroller: RefObject<ScrollView | null>) {
  const offset = useRef(0);
  const showPart = useCallback<Show>(
    (part, atTop = false) =>
      scroller.current
        ?.getNativeScrollRef()
        ?.measureInWindow((_left, pageTop, _width, pageHeight) =>
          part.measureInWindow((_partLeft, partTop, _partWidth, partHeight) => {
            const above = partTop - spacing.small - pageTop;
            const below = partTop + partHeight + spacing.small - pageTop - pageHeight;
            // Of what is longer than the page, the beginning shows.
            const distance = atTop || above < 0 ? above : Math.max(0, Math.min(above, below));
            if (distance) scroller.current?.scrollTo({ y: Math.max(0, offset.current + distance) });
          }),
        ),
    [scroller],
  );
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    offset.current = nativeEvent.contentOffset.y;
  };
  return { showPart, onScroll };
}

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
