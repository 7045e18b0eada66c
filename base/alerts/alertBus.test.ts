/*
 * Checks which words people see when something fails, and how alerts get from whoever raises them
 * to the presenter. The table tries the sanitizer alone, while the other tests raise alerts and
 * look at what arrives. The presenter and the pending alerts belong to the module and outlast a
 * test, so the test about waiting alerts needs the one before it to unregister.
 */
import {
  type AlertButton,
  type AlertRequest,
  brovikAlertAlert,
  installNativeAlertBridge,
  sanitizeUserFacingError,
  setBrovikAlertPresenter,
} from './alertBus';

const fallback = 'Something went wrong. Please try again.';
const noInternet = 'No internet connection. Check your connection and try again.';
const tooLong = 'The request is taking too long. Check your connection and try again.';

// Plain words are looked up before technical patterns, so a failed upload is explained even with
// HTML behind it. An `Error` object is read with its name in front, as `Error: Unexpected token
// <`, which already makes it technical. `out of range` means a large number only at the end or
// before a type name, so the date gets the fallback. A timeout after `fetch failed: ` is left to
// the next entry by the lookahead.
test.each([
  ['Enter a reply first', 'Enter a reply first'],
  ['  PostgreSQL is a database ', 'PostgreSQL is a database'],
  ['Error 5 of 7', 'Error 5 of 7'],
  [undefined, fallback],
  ['  ', fallback],
  [new Error('Unexpected token <'), fallback],
  ['TypeError: x is not a function', fallback],
  ['Could not load: HTTP 502', fallback],
  ['Your JWT expired', fallback],
  [
    'Storage upload failed (500): <html>Oops</html>',
    'The file could not be stored. Please try again.',
  ],
  ['<!DOCTYPE html><title>Oops</title>', fallback],
  ['duplicate key value violates unique constraint "brovik_orders_pkey"', fallback],
  ['column "tailor" does not exist', fallback],
  ['date/time field value out of range: "31/12/2027"', fallback],
  ['value "99999999999" is out of range for type integer', 'This number is too large.'],
  ['This invoice does not exist any more.', 'This invoice does not exist any more.'],
  ["Oops. Cannot read properties of null (reading 'id')", fallback],
  [new TypeError('Network request failed'), noInternet],
  ['supabase: Failed to fetch', noInternet],
  [{ code: '', message: 'TypeError: Failed to fetch' }, noInternet],
  ['You are offline.', noInternet],
  ['fetch failed: java.net.ConnectException: Failed to connect to /10.0.2.2', noInternet],
  ['fetch failed: java.net.SocketTimeoutException: timeout', tooLong],
  ['Account verification timed out. Check your connection and try again.', tooLong],
  [
    'call_already_in_progress',
    'Call already in progress. End your current call before starting another one.',
  ],
])('shows %p as %p', (raised, shown) => {
  expect(sanitizeUserFacingError(raised)).toBe(shown);
});

test('a question may name anybody', () => {
  const asked: string[] = [];
  const unregister = setBrovikAlertPresenter(({ message }) => void asked.push(message));
  // `Offline` would turn this into the text about a missing connection. The cancel button marks a
  // question, whose message is passed on unchanged.
  const question = 'Delete Offline SQL from your contacts?';
  brovikAlertAlert('Delete Contact', question, [{ text: 'Cancel', style: 'cancel' }]);
  unregister();
  expect(asked).toEqual([question]);
});

test('alerts raised before anyone shows them wait in their order', () => {
  const shown: string[] = [];
  const present = ({ title }: AlertRequest) => void shown.push(title);

  brovikAlertAlert('first', 'a');
  brovikAlertAlert('second', 'b');
  const unregister = setBrovikAlertPresenter(present);
  brovikAlertAlert('third', 'c');
  expect(shown).toEqual(['first', 'second', 'third']);

  const newer = jest.fn();
  setBrovikAlertPresenter(newer);
  // This belongs to the older presenter and must leave the newer one in place.
  unregister();
  brovikAlertAlert('fourth', 'd');
  expect(newer).toHaveBeenCalledTimes(1);
});

test("the toolkit's alerts arrive once, however often the bridge is installed", () => {
  const present = jest.fn();
  setBrovikAlertPresenter(present);
  const facility = {
    alert(_title: string, _message?: string, _buttons?: AlertButton[], _options?: object) {},
  };
  installNativeAlertBridge(facility);
  // Returns at the flag that the first call has set.
  installNativeAlertBridge(facility);
  facility.alert('Title', 'Words');

  expect(present.mock.calls).toEqual([
    [
      {
        title: 'Title',
        message: 'Words',
        buttons: [{ text: 'OK' }],
        options: {},
        brand: 'orvanta',
        serviceLabel: 'Orvanta',
      },
    ],
  ]);
});
