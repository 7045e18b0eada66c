import { useState } from 'react';

import { useChat } from '../chatContext';

/**
 * Whether the editor for formatted text is there. It comes when it is needed and stays until the
 * composer shows something else; where it has failed, that is also when it is tried again.
 */
export function useRichField(isFormatted: boolean) {
  const composerKey = useChat((state) => state.composerKey);
  const richMode = useChat((state) => state.richMode);
  const isNeeded = richMode || isFormatted;
  const [state, setState] = useState<'none' | 'loading' | 'ready' | 'failed'>('none');
  const [shownKey, setShownKey] = useState(composerKey);
  if (shownKey !== composerKey) {
    setShownKey(composerKey);
    if (!isNeeded || state === 'failed') setState('none');
  } else if (state === 'none' && isNeeded) setState('loading');
  return {
    isWanted: state === 'loading' || state === 'ready',
    isReady: state === 'ready',
    hasFailed: state === 'failed',
    setState,
  };
}
