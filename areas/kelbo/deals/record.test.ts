/*
 * Runs openRecord against a fake desk and scripted reads, with no server or screen. Each test
 * opens a record, which uses up the first scripted read, then takes steps or follows and compares
 * the stored value and message. The order of the scripted answers therefore has to match the order
 * in which openRecord reads.
 */
import { PlainFailure } from '@/base/failure';
import { KelboCapacityDenied } from '../service/kelboService';
import type { Desk } from '../workspace/desk';
import { OutdatedRecord, openRecord } from './record';

const showFailure = jest.fn(async () => {});
/**
 * openRecord touches nothing of the desk but showFailure, so the cast holds until it needs more.
 */
const desk = { showFailure } as unknown as Desk;

/** Answers one read after another, the last one for ever. */
const reads = (...answers: (string | Error)[]) =>
  jest.fn(async () => {
    // With 'first' and 'newer', the first read shifts out 'first' and later ones repeat 'newer'.
    // No answers at all give an empty string.
    const answer = (answers.length > 1 ? answers.shift() : answers[0]) ?? '';
    if (answer instanceof Error) throw answer;
    return answer;
  });

const opened = async (load: () => Promise<string>, keepsLast = false) => {
  const source = { load, failure: 'No.', reloadHint: 'Reload.', keepsLast };
  const record = openRecord(desk, source);
  await record.load();
  return record;
};

// The request key is forgotten after a success, not after a refusal. So the second send repeats
// the first id, while the third, with the same content, gets a new one.
test('a refused step shows why, and what the server has now; its repetition is the same request', async () => {
  const record = await opened(reads('first', 'newer'));
  const ids: string[] = [];
  const step = (failure?: Error) => async (requestId: string) => {
    ids.push(requestId);
    if (failure) throw failure;
  };
  expect(await record.send(['save', 1], step(new PlainFailure('Too late.')), 'Saved.')).toBe(false);
  expect(record.store.getState()).toMatchObject({ value: 'newer', message: 'Too late.' });
  expect(await record.send(['save', 1], step(), 'Saved.')).toBe(true);
  expect(record.store.getState().message).toBe('Saved.');
  await record.send(['save', 1], step(), 'Saved.');
  expect(ids[1]).toBe(ids[0]);
  expect(ids[2]).not.toBe(ids[0]);
});

test('a step whose answer was lost is sent again, as the same request', async () => {
  const record = await opened(reads('first', 'second'));
  const lost = new PlainFailure('Check your internet connection.');
  const step = jest.fn(async (_requestId: string) => {}).mockRejectedValueOnce(lost);
  expect(await record.send(['accept'], step, 'Accepted.')).toBe(true);
  expect(record.store.getState()).toMatchObject({ value: 'second', message: 'Accepted.' });
  expect(step.mock.calls[1]).toEqual(step.mock.calls[0]);

  // A step for `change` gets no request id and returns the record itself, so 'signed' is shown
  // without another read.
  const sign = jest.fn(async () => 'signed').mockRejectedValueOnce(lost);
  expect(await record.change(sign)).toBe('signed');
});

test('without a connection a refused step leaves the record, and a good one says that it is old', async () => {
  const offline = new PlainFailure('No connection.');
  const record = await opened(reads('first', offline));
  // The reread fails too, but after a refusal `send` keeps the last value, here 'first'. After a
  // success it follows keepsLast, which is false, so the value becomes null and the hint is added.
  await record.send([], () => Promise.reject(offline), 'Sent.');
  expect(record.store.getState()).toMatchObject({ value: 'first', message: 'No connection.' });
  await record.send([], async () => {}, 'Sent.');
  expect(record.store.getState()).toMatchObject({ value: null, message: 'Sent. Reload.' });
});

test('the last record stays when a read fails, but not when it is out of date', async () => {
  const record = await opened(reads('first', new Error('x'), new OutdatedRecord('Changed.')), true);
  await record.load();
  expect(record.store.getState()).toMatchObject({ value: 'first', message: 'x' });
  await record.load();
  expect(record.store.getState()).toMatchObject({ value: null, message: 'Changed.' });
});

test('the result of a step shows until others have done something', async () => {
  // Opening reads 'first' and sending reads 'offered'. The first follow finds the same value and
  // leaves 'Sent.' alone; the second finds 'accepted' and clears it.
  const record = await opened(reads('first', 'offered', 'offered', 'accepted'));
  await record.send(['offer'], async () => {}, 'Sent.');
  await record.follow();
  expect(record.store.getState()).toMatchObject({ value: 'offered', message: 'Sent.' });
  await record.follow();
  expect(record.store.getState()).toMatchObject({ value: 'accepted', message: '' });
});

test('nobody goes on from a draft that another one has replaced', async () => {
  // The reread after the refusal fails as outdated, which clears the value despite keepsLast. Its
  // message stays, because 'Old.' is put back only when the reread succeeds.
  const record = await opened(reads('first', new OutdatedRecord('Changed.')), true);
  expect(await record.change(() => Promise.reject(new PlainFailure('Old.')))).toBe(null);
  expect(record.store.getState()).toMatchObject({ value: null, message: 'Changed.' });
});

test('a refused capacity takes everything away', async () => {
  const denied = new KelboCapacityDenied('Not for them.');
  await opened(reads(denied));
  expect(showFailure).toHaveBeenCalledWith(denied);
});
