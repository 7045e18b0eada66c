import { reportDiagnosticEvent } from '@/areas/telemetry/diagnostics';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { callEngine } from '../../../phone/phoneEngine';

const problems = {
  audio: 'Audio problem',
  video: 'Video problem',
  connection: 'Connection problem',
  other: 'Other',
};

/** Quoted texts, as JSON has them, would be removed as private. */
export const inWords = (facts: object): string =>
  Object.entries(facts)
    .map(([name, value]) => `${name}: ${value}`)
    .join(', ');

/** Asks what went wrong, and reports it with the state of the call. */
export function reportCallProblem(): void {
  const { callState, isVideoCall, networkStatus, callQuality, audioRoute, contact } =
    callEngine.store.getState();
  const report = async (problem: string) => {
    const facts = { callState, isVideoCall, networkStatus, callQuality, audioRoute };
    try {
      await reportDiagnosticEvent({
        eventType: 'call_problem_report',
        area: 'COMMS_CALL',
        ...facts,
        problem,
        peerOvUserId: contact?.ovUserId || null,
        // The only field that reaches the server whole.
        message: inWords({ problem, ...facts }),
      });
      brovikAlertAlert('Report sent', 'The call diagnostic report has been recorded.');
    } catch {
      brovikAlertAlert('Report failed', 'The diagnostic report could not be sent.');
    }
  };
  brovikAlertAlert('Report call problem', 'What went wrong?', [
    ...Object.entries(problems).map(([problem, text]) => ({
      text,
      onPress: () => void report(problem),
    })),
    { text: 'Cancel', style: 'cancel' },
  ]);
}
