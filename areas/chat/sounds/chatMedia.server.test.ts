/*
 * Exercises uploads to the chat's storage against a test server, with two connected people who
 * each have a phone. One test replaces and removes a shared file, the other stores evidence that
 * can't be overwritten. Both use Ann's phone, so signing her out has to come last.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

/**
 * `require` runs when the function is called, not when the test file loads as an import would.
 */
const loadModules = () => ({
  uploads: require('@/server/storageUploads') as typeof import('@/server/storageUploads'),
  store: require('@/store/appStore') as typeof import('@/store/appStore'),
});

type Phone = ReturnType<typeof loadModules>;

let ann: Person;
let bob: Person;
let annsPhone: Phone;
let bobsPhone: Phone;

beforeAll(async () => {
  [ann, bob] = await Promise.all([signUpPerson('Ann'), signUpPerson('Bob')]);
  await runDevAction('people/connect', ann.id, bob.id);
  annsPhone = await createPhone(ann, loadModules);
  bobsPhone = await createPhone(bob, loadModules);
});

/**
 * Sorted, so the order of the arguments doesn't matter: the ids "b" and "a" give `chat/a_b`.
 */
const folderOf = (...people: Person[]) =>
  `chat/${people
    .map(({ id }) => id)
    .sort()
    .join('_')}`;
/**
 * A data address carries its content itself, so no file is needed on disk.
 */
const addressOf = (text: string) => `data:text/plain,${text}`;

async function download(url: string) {
  const response = await fetch(url);
  return [response.headers.get('content-type'), await response.text()];
}

test('a shared file is replaced by its owner only, and named by its path', async () => {
  const { uploadFile, getPublicUrl, removeFiles } = annsPhone.uploads;
  const folder = folderOf(ann, bob);
  const url = await uploadFile('chat-media', `${folder}/1.PNG`, addressOf('one'));
  expect(url).toBe(await getPublicUrl('chat-media', `${folder}/1.PNG`));
  // No type was passed and the data address says text/plain, yet the file is served as a PNG: the
  // ending decides, also in capitals.
  expect(await download(url)).toEqual(['image/png', 'one']);

  // A type that is passed wins over the ending, and the address stays the same after replacing.
  await uploadFile('chat-media', `${folder}/1.PNG`, addressOf('two'), 'image/webp');
  expect(await download(url)).toEqual(['image/webp', 'two']);
  const theft = bobsPhone.uploads.uploadFile('chat-media', `${folder}/1.PNG`, addressOf('three'));
  await expect(theft).rejects.toThrow(/^Storage upload failed \(\d+\): \{.*"message"/);
  // Still Ann's second version, so the refused upload has changed neither content nor type.
  expect(await download(url)).toEqual(['image/webp', 'two']);

  // A path that ends in a dot is served as JPEG, one without any dot as plain bytes.
  const types = [`${folder}/2.`, `${folder}/3`].map(async (path) => {
    const [type] = await download(await uploadFile('chat-media', path, addressOf('a')));
    return type;
  });
  expect(await Promise.all(types)).toEqual(['image/jpeg', 'application/octet-stream']);
  await removeFiles('chat-media', [`${folder}/1.PNG`]);
  expect((await fetch(url)).ok).toBe(false);
});

test('evidence is stored once, by somebody who is signed in', async () => {
  const { uploadImmutableFile, createSignedFileUrl } = annsPhone.uploads;
  const path = `${folderOf(ann, bob)}/evidence`;
  const file = { bucket: 'chat-media', path };
  expect(await uploadImmutableFile('chat-media', path, addressOf('one'))).toEqual(file);
  // Even the owner is refused here, unlike with `uploadFile`.
  await expect(uploadImmutableFile('chat-media', path, addressOf('two'))).rejects.toThrow(
    'Immutable storage upload failed (409): ',
  );
  const signed = await createSignedFileUrl('chat-media', path);
  expect(await download(signed ?? '')).toEqual(['application/octet-stream', 'one']);

  annsPhone.store.useAppStore.getState().setUser(null);
  // The path is a new one, so the refusal can't come from a file that is already there.
  await expect(uploadImmutableFile('chat-media', `${path}2`, addressOf('a'))).rejects.toThrow(
    'Orvanta session is required for immutable evidence upload',
  );
});
