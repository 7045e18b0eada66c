/*
 * Checks that `describeFailure` leaves out the values that errors carry.
 */
import { describeFailure } from './failures';

test('what people sent never reaches the log', () => {
  const databaseError = (code: string, message: string) =>
    Object.assign(new Error(message), { code, detail: 'Key (name)=(secret)', params: ['secret'] });
  // The first and the last count as unreadable and lose their message; the second keeps code and
  // message, but not `detail`.
  const failures = [
    databaseError('22P02', 'invalid input syntax for type uuid: "secret"'),
    databaseError('23505', 'duplicate key value violates unique constraint "names"'),
    new SyntaxError('Unexpected token s in JSON at position 0: "secret"'),
  ];
  expect(failures.map(describeFailure).join()).not.toContain('secret');
});
