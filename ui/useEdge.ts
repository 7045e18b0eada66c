import { useState } from 'react';

import { useColors } from './theme';

/** The line above something that scrolls, which shows once its content goes under what is above. */
export function useEdge() {
  const colors = useColors();
  const [isMoved, setMoved] = useState(false);
  const style = { borderTopWidth: 1, borderTopColor: isMoved ? colors.border : 'transparent' };
  return { style, setMoved };
}
