import { useEffect, useEffectEvent, useState } from 'react';

import { onBackAction } from '@/platform/touch/backAction';
import { useIsSeen } from '@/ui/IsShown';

interface Way {
  /** What was opened later, or lies within, has a higher one. */
  order: number;
  goBack: () => void;
}

const ways = new Set<Way>();
let lastOrder = 0;

/** Effects run from the inside out, so the newest handler may be one that lies around the others. */
function takeInnermostWay(): void {
  const [innermost] = [...ways].sort((a, b) => b.order - a.order);
  innermost?.goBack();
}

/**
 * Takes the way back, the phone's or the browser's, while this place shows. Of several places, the
 * innermost or newest takes it.
 */
export function useBack(goBack: () => void): void {
  const isSeen = useIsSeen();
  const [order] = useState(() => ++lastOrder);
  const back = useEffectEvent(goBack);
  useEffect(() => {
    if (!isSeen) return undefined;
    const way = { order, goBack: () => back() };
    ways.add(way);
    const end = onBackAction(takeInnermostWay);
    return () => {
      ways.delete(way);
      end();
    };
  }, [isSeen, order]);
}
