/*
 * Turns the engine state into a list of labelled facts, followed by the people in the call.
 */
import type { ReactElement } from 'react';

import { audioSession } from '@/platform/calls/audioSession';
import { Facts } from '@/ui/records/Facts';
import type { CallHealth } from '../../../engine/health/health.types';
import { CallStatus } from '../../CallStatus';
import { useCallEngine } from '../../useCallEngine';
import { CallPeople } from './CallPeople';

export function CallInformation() {
  const { contact, isVideoCall, networkStatus, callQuality, audioRoute, ...state } = useCallEngine(
    (all) => all,
  );
  const kind = isVideoCall ? 'Video call' : 'Audio call';
  // Among several people, nobody would know who is meant.
  const isPair = !contact?.isGroup && state.callParticipants.length < 2;
  // The order of the keys is the order on the screen. Spreading `false` adds nothing, which is how
  // the conditional facts drop out. Duration is an element, so CallStatus draws it.
  const facts: Record<string, string | ReactElement> = {
    Contact: contact?.name || 'Unknown',
    Type: contact?.isGroup ? `Group ${kind.toLowerCase()}` : kind,
    Network: networkStatus,
    'Your connection': callQuality,
    ...(isPair && factsOf(state.remoteCallHealth)),
    ...(audioSession.hasRoutes && { Audio: audioRoute }),
    'Screen sharing': state.isScreenSharing ? 'On' : 'Off',
    Duration: <CallStatus variant="label" />,
  };
  return (
    <>
      <Facts facts={Object.entries(facts).map(([label, value]) => ({ label, value }))} />
      <CallPeople />
    </>
  );
}

/**
 * Without a health report the connection reads "unknown" and the battery is left out.
 */
function factsOf(other: CallHealth | null) {
  // Compared with null below, so an empty battery still shows as "0%". A level of 80 while
  // charging reads "80% · charging".
  const battery = other?.batteryPercent ?? null;
  return {
    'Other person’s connection': other?.internetQuality ?? 'unknown',
    ...(battery !== null && {
      'Other person’s battery': `${battery}%${other?.charging ? ' · charging' : ''}`,
    }),
  };
}
