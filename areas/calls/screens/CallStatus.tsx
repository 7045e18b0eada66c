/*
 * Turns the call's state into one line of text, with a colour to match. Before and after the call
 * that is a fixed wording or the reason for its end; while connected it is a running clock, unless
 * the connection is being restored or nobody else is there. The clock is the difference between
 * the server's time, read every second, and `connectedAt`.
 */
import { useEffect, useState } from 'react';

import { serverNow } from '@/server/clock';
import { Text, type TextProps } from '@/ui/Text';
import type { CallEngineState } from '../engine/callEngine.types';
import { useCallEngine } from './useCallEngine';

const minutesAndSeconds = (milliseconds: number): string => {
  // A start slightly ahead of `now` counts as zero instead of giving a negative time. Minutes
  // aren't split into hours: 65,400 ms gives "01:05" and 3,725,000 ms gives "62:05".
  const seconds = Math.max(0, Math.floor(milliseconds / 1000));
  return [Math.floor(seconds / 60), seconds % 60]
    .map((number) => String(number).padStart(2, '0'))
    .join(':');
};

/** Between pressing "Answer" and hearing the caller. */
function joiningText({ answeringCall, networkStatus }: CallEngineState): string {
  if (answeringCall) return 'Answering…';
  return networkStatus === 'reconnecting' ? 'Reconnecting…' : 'Connecting…';
}

/** The call's state, or its duration once connected. */
export function CallStatus(props: TextProps) {
  const state = useCallEngine((all) => all);
  const { callState, connectedAt, declineReason, networkStatus, callParticipants } = state;
  const isConnected = callState === 'connected';
  const now = useNow(isConnected);
  const texts = {
    idle: '',
    calling: 'Dialling...',
    ringing: 'Ringing...',
    connecting: state.callRole === 'receiver' ? joiningText(state) : 'Connecting...',
    connected: minutesAndSeconds(now - Number(connectedAt)),
    ended: declineReason || 'Call Ended',
    declined: declineReason || 'Call Ended',
  };
  // Reconnecting wins over being alone, since the list of participants says little while the
  // connection is away. Only when neither holds does the clock show, in the success colour.
  const isAway = isConnected && networkStatus === 'reconnecting';
  const isAlone = isConnected && !isAway && callParticipants.length === 0;
  const isTalking = isConnected && !isAway && !isAlone;
  return (
    <Text
      variant="note"
      color={isTalking ? 'success' : isConnected ? 'warning' : 'mutedText'}
      // Otherwise screen readers would read out every second.
      accessibilityLiveRegion={isTalking ? 'none' : 'polite'}
      {...props}
    >
      {isAway ? 'Reconnecting...' : isAlone ? 'Only you are here' : texts[callState]}
    </Text>
  );
}

function useNow(isTicking: boolean): number {
  const [now, setNow] = useState(serverNow);
  useEffect(() => {
    if (!isTicking) return undefined;
    const tick = () => setNow(serverNow());
    // `now` may date from long before the call connected, so it is renewed at once rather than
    // after the first second.
    tick();
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, [isTicking]);
  return now;
}
