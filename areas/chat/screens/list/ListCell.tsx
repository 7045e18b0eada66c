import { isValidElement, memo } from 'react';
import { type CellRendererProps, View } from 'react-native';
import { shallow } from 'zustand/shallow';

import type { ChatMessage } from '@/areas/messages/records';

type ListCellProps = CellRendererProps<ChatMessage>;

const rowIn = ({ children }: ListCellProps) => [children].flat().find(isValidElement);

/**
 * The place of a row in the list. A new message moves all others one place on: without this, each
 * of their places would be drawn again too.
 */
export const ListCell = memo(
  function ListCell({ cellKey, index, item, ...view }: ListCellProps) {
    return <View {...view} />;
  },
  (before, now) => shallow(rowIn(before)?.props, rowIn(now)?.props),
);
