/*
 * Fills the log past its limit, with a last step that carries secrets, an overlong text and a loop
 * back to itself. Then it checks what is kept and what a report sends.
 */
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';

test('a report holds the latest steps of a call, without secrets', async () => {
  const ann = await signUpPerson('Ann');
  const phone = await createPhone(
    ann,
    () => require('./callDiagnostics') as typeof import('./callDiagnostics'),
  );
  const { callDiagEvent, getCallDiagEvents, submitCallDiagnosticReport } = phone;
  // With the `push_begin` below these make 101 steps, so step 0 drops out.
  for (let step = 0; step < 100; step++) callDiagEvent('track_subscribed', { step });
  const track: Record<string, unknown> = { accessToken: 'a', headers: { Cookie: 'b' } };
  track.room = { track };
  callDiagEvent('push_begin', { call_id: 'c1', role: 'caller', track, text: 'x'.repeat(5000) });

  const events = getCallDiagEvents();
  expect(events).toHaveLength(100);
  expect(events[0]).toMatchObject({
    callId: 'c1',
    deviceRole: 'caller',
    eventSource: 'FCM',
    payload: {
      text: 'x'.repeat(1200),
      track: { accessToken: '[REDACTED]', headers: { Cookie: '[REDACTED]' } },
    },
  });
  const report = await submitCallDiagnosticReport({ note: 'No sound' });
  // `sanitize` cuts lists to 30, here the 100 events that are still kept.
  expect(report.events).toHaveLength(30);
  expect(report.note).toBe('No sound');
});
