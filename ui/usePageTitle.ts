import { useEffect, useState } from 'react';

import { showPageTitle } from '@/platform/app/pageTitle';
import { useIsSeen } from './IsShown';

let lastOrder = 0;

/** Names the browser's page while this place shows. Of several places, the innermost or newest does. */
export function usePageTitle(title = ''): void {
  const isSeen = useIsSeen();
  // What lies within is drawn later, though its effects run first.
  const [order] = useState(() => ++lastOrder);
  useEffect(
    () => (isSeen && title ? showPageTitle(title, order) : undefined),
    [isSeen, title, order],
  );
}
