import { useEffect, useState } from 'react';

import { createList, type ListSource, type OpenableList } from './list';

/**
 * A list of this component alone. It loads while the component is there. Give the component a `key`
 * if the source depends on something that changes.
 */
export function useList<Row>(source: ListSource<Row>, isOpen = true): OpenableList<Row> {
  const [list] = useState(() => createList(source));
  useEffect(() => (isOpen ? list.open() : undefined), [list, isOpen]);
  return list;
}
