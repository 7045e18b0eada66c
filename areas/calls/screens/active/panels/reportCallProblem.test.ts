/*
 * Checks that the text inWords makes passes through diagnosticEventOf unchanged, with no fact
 * removed from it.
 */
import { diagnosticEventOf } from '@/areas/telemetry/diagnosticEvent';
import { inWords } from './reportCallProblem';

test('a reported problem arrives with its facts', () => {
  const message = inWords({ problem: 'audio', callState: 'connected', isVideoCall: false });
  expect(diagnosticEventOf({ message }).message).toBe(
    'problem: audio, callState: connected, isVideoCall: false',
  );
});
