import { keyValue } from '@/platform/storage/keyValue';
import { useAppStore } from '@/store/appStore';
import { flushPendingDiagnostics, reportDiagnosticEvent } from './diagnostics';

const queueKey = '@orvanta:diagnostics:pending:ada';
const session = { uid: 'ada', ovUserId: 'ada', apiSessionToken: 'session' };

/** The events sent so far, and the answer to the next ones. */
let sent: Record<string, unknown>[];
let answers: (number | Error)[];

beforeEach(async () => {
  sent = [];
  answers = [];
  globalThis.fetch = async (_url, options) => {
    // An empty list means success, so a test lists only the answers up to the last one that
    // matters.
    const answer = answers.shift() ?? 200;
    // A network error is thrown before the body is recorded, so sent holds only what reached the
    // server, including refused events.
    if (answer instanceof Error) throw answer;
    sent.push(JSON.parse(String(options?.body)));
    return new Response('{}', { status: answer });
  };
  useAppStore.getState().setUser(session);
  await keyValue.remove(queueKey);
});

const report = (message: string) => reportDiagnosticEvent({ message });
const messagesOf = (events: Record<string, unknown>[]) => events.map(({ message }) => message);
const queued = async () => messagesOf(JSON.parse((await keyValue.get(queueKey)) ?? '[]'));

test('what cannot be delivered waits in its order, and only the newest thirty', async () => {
  // Without a session token nothing is sent, but the person is still known, so reports are queued.
  useAppStore.getState().setUser({ ...session, apiSessionToken: '' });
  // The reports start together on purpose: if their changes to the queue overlapped, some would be
  // lost. Of error 0 to error 30 the oldest has to go.
  await Promise.all(Array.from({ length: 31 }, (_, index) => report(`error ${index}`)));
  const waiting = await queued();
  expect([waiting.length, waiting[0], waiting[29]]).toEqual([30, 'error 1', 'error 30']);

  useAppStore.getState().setUser(session);
  // Errors 1 and 2 are delivered, and the 503 stops the round with error 3 at the head and 28
  // left.
  answers = [200, 200, 503];
  await flushPendingDiagnostics();
  expect((await queued())[0]).toBe('error 3');
  // Being offline settles nothing, so all 28 remain for the next round, which empties the queue
  // and removes the key.
  answers = [new Error('offline')];
  await flushPendingDiagnostics();
  expect((await queued()).length).toBe(28);
  await flushPendingDiagnostics();
  expect(await keyValue.get(queueKey)).toBeNull();
});

test('neither a refused event nor a damaged queue holds up the next one', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  // This is broken JSON, which must count as an empty queue instead of failing the report.
  await keyValue.set(queueKey, '[{"mess');
  // 422 and 400 are final refusals, so both events are dropped and the third gets the default 200.
  answers = [422, 400];
  await Promise.all([report('refused'), report('refused too'), report('good')]);
  expect(messagesOf(sent)).toEqual(['refused', 'refused too', 'good']);
  expect(await keyValue.get(queueKey)).toBeNull();
});

test('an event says where the code failed, and nothing that people wrote', async () => {
  // The first line repeats the message and could quote somebody's text; only the frame below it
  // may be sent.
  const stack = `TypeError: "Hello Bob"\n    at send (index.android.bundle:1:2345678)`;
  await reportDiagnosticEvent({
    eventType: 'group_create',
    errorName: 'TypeError',
    message: 'x'.repeat(3000),
    stack,
    context: { text: 'Hello Bob' },
  });
  // An exact match, so a field that slips through, such as context, fails the test.
  expect(sent[0]).toEqual({
    eventType: 'error',
    severity: 'error',
    errorName: 'TypeError',
    message: 'x'.repeat(2000),
    stack: '    at send (index.android.bundle:1:2345678)',
    errorCode: '',
    area: '',
    screen: '',
    usageSessionId: null,
    precedingDurationSeconds: null,
    occurredAt: expect.stringMatching(/^\d{4}-.*Z$/),
    platform: 'android',
    osVersion: '34',
    appVersion: '1.0.0',
    appBuild: '1',
    deviceManufacturer: 'Maker',
    deviceModel: 'Model',
  });
});

test.each([
  [
    `Unexpected token 'H', "Hello\nBob" is not valid JSON`,
    `Unexpected token 'H', … is not valid JSON`,
  ],
  [
    `Cannot read properties of null (reading 'id')`,
    `Cannot read properties of null (reading 'id')`,
  ],
  ['GET https://a.example/socket?session=abc failed', 'GET https://a.example/socket… failed'],
  ['Bearer 9f86d081884c7d659a2feaa0c55ad015 refused', 'Bearer … refused'],
  ['Cannot open OV2.bm9u.Ym94', 'Cannot open …'],
  ['The MAK 1234-5678-9012-3456 of +234 803 555 0101', 'The MAK … of …'],
])('no secret is reported with %j', async (message, expected) => {
  await report(message);
  expect(messagesOf(sent)).toEqual([expected]);
});
