import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { type Ref, useContext, useImperativeHandle, useRef, useState } from 'react';

import { SafeRow } from './SafeRow';
import { ReportMoved } from './Screen';

interface SteadyListProps<Row> extends FlashListProps<Row> {
  ref?: Ref<FlashListRef<Row>>;
}

/**
 * A list that doesn't move by itself when a row comes above the others. The rows that somebody reads stay
 * where they are; while the header is in view, it stays, and the new row shows below it.
 */
export function SteadyList<Row>({ ref, renderItem, onScroll, ...list }: SteadyListProps<Row>) {
  const rows = useRef<FlashListRef<Row>>(null);
  const reportMoved = useContext(ReportMoved);
  const [isPastHeader, setPastHeader] = useState(false);
  useImperativeHandle(ref, () => rows.current!, []);
  return (
    <FlashList
      {...list}
      ref={rows}
      renderItem={(row) => <SafeRow of={row.item}>{() => renderItem?.(row)}</SafeRow>}
      maintainVisibleContentPosition={{ disabled: !isPastHeader }}
      onScroll={(event) => {
        const { y } = event.nativeEvent.contentOffset;
        reportMoved(y > 0);
        setPastHeader(y > (rows.current?.getFirstItemOffset() ?? 0));
        onScroll?.(event);
      }}
    />
  );
}
