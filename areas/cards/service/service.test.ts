/*
 * Checks the card services without a server, by replacing fetch with a spy. A test queues
 * responses with answer, calls a service, and looks at the result or the error text. The spy and
 * the signed-in user are shared state, set afresh before each test.
 */
import { useAppStore } from '@/store/appStore';
import { listCards } from './cards';
import { fromBase64, imageDataUri, upload } from './images';
import { receivedCard, receivedCardPng, respondBcgCardRequest } from './sharing';

const id = '0b0f6a52-7a0e-4c0e-9a3e-2f1f5c8f0a11';
/**
 * The eight bytes that open every PNG file; in base64 they are iVBORw0KGgo=, the text used further
 * down.
 */
const png = [137, 80, 78, 71, 13, 10, 26, 10];
const asked = jest.spyOn(globalThis, 'fetch');
const answer = (body: BodyInit | null, options?: ResponseInit) =>
  asked.mockResolvedValueOnce(new Response(body, options));

beforeEach(() => {
  asked.mockReset();
  useAppStore.getState().setUser({ uid: id, ovUserId: id, apiSessionToken: 'secret' });
});

// The last row starts like a local address but names another host, so comparing only the beginning
// of the address would fail here.
test.each([
  ['https://cards.example/api', 'production', false],
  ['https://cards.example/api', 'development', true],
  ['http://127.0.0.1:4700/api', 'development', true],
  ['http://10.0.2.2:4700/api', 'development', true],
  ['http://cards.example/api', 'development', false],
  ['http://127.0.0.1.cards.example/api', 'development', false],
])('%s in %s may be asked for cards: %s', (address, environment, expected) => {
  process.env.EXPO_PUBLIC_DEVELOPMENT_API_URL = address;
  process.env.EXPO_PUBLIC_ENVIRONMENT = environment;
  // BCG_AVAILABLE is a constant worked out on loading, so each row needs a fresh copy of the
  // module after the environment is set.
  jest.isolateModules(() => {
    const { BCG_AVAILABLE } = require('./transport') as typeof import('./transport');
    expect(BCG_AVAILABLE).toBe(expected);
  });
  delete process.env.EXPO_PUBLIC_DEVELOPMENT_API_URL;
  delete process.env.EXPO_PUBLIC_ENVIRONMENT;
});

test.each([
  ['{"detail":"First","error":"Second"}', 'First'],
  ['{"error":"Second"}', 'Second'],
  ['', 'Orvanta could not do this. Try again.'],
])('a refusal of %j says "%s"', async (body, message) => {
  answer(body, { status: 500 });
  await expect(listCards()).rejects.toThrow(message);
});

test('what can’t be sent says why', async () => {
  asked.mockRejectedValueOnce(new TypeError('Network request failed'));
  await expect(listCards()).rejects.toThrow('Check your connection');
  // Forgets the call made by listCards, so the final check covers just the three refusals that
  // must happen before fetch.
  asked.mockReset();
  await expect(respondBcgCardRequest(id, 'accept')).rejects.toThrow('Invalid card identifier');
  await expect(imageDataUri('logo')).rejects.toThrow('Invalid image reference');
  await expect(upload(id, 'data:,', 'image/gif')).rejects.toThrow('Only PNG, JPEG and WebP');
  expect(asked).not.toHaveBeenCalled();
});

test('a contact without a card shares none, and only a real picture is taken for one', async () => {
  answer(null, { status: 404 });
  expect(await receivedCard(id)).toEqual({ card: null });
  const type = (name: string) => ({ headers: { 'content-type': name } });
  // The charset part must be gone before the type is compared with image/png.
  answer(new Uint8Array(png), type('image/png; charset=binary'));
  expect([...(await receivedCardPng(id, 'front'))]).toEqual(png);
  answer(new Uint8Array(png), type('image/gif'));
  await expect(receivedCardPng(id, 'front')).rejects.toThrow('Invalid received card image');
  // The type is right here but the bytes are not: "<" is 60, where a PNG starts with 137.
  answer('<html>', type('image/png'));
  await expect(receivedCardPng(id, 'front')).rejects.toThrow('failed integrity validation');
});

// The third text has 11 characters, not a multiple of 4. The fourth has 12 but an equals sign in
// the middle. A JPEG prefix isn't stripped, so its colon fails the pattern.
test.each([
  ['data:image/png;base64,iVBORw0KGgo=', true],
  ['iVBORw0KGgo=', true],
  ['iVBORw0KGgo', false],
  ['iV=ORw0KGgo=', false],
  ['data:image/jpeg;base64,iVBORw0KGgo=', false],
  ['', false],
])('%s is the text of a PNG: %s', (text, isPng) => {
  if (isPng) expect([...fromBase64(text)]).toEqual(png);
  else expect(() => fromBase64(text)).toThrow('Invalid PNG image encoding');
});
