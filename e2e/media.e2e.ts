/*
 * Sends photos, documents, voice and video notes and a place through one chat between two phones,
 * and checks both ends, also when an upload or a download breaks off. The tests run in order on
 * the same pair of phones, so each has to leave the chat open, with no dialog over it and no route
 * that still blocks requests. Messages of earlier tests stay in the chat, which is why many
 * lookups ask for the first, the last or the second match. Faults are made by intercepting
 * requests in the browser context of one phone.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';

import { startApp } from './app';
import { createContacts, hold, message, openChat, openPhoneWithContacts } from './chats';
import { picturesOf, press, type SeededPerson } from './phone';

let amara: SeededPerson;
let halima: SeededPerson;

/**
 * The callback gets the address as an argument and leaves the two people in the variables above,
 * where openPair finds them. They are unset until it has run.
 */
const app = startApp(async (address) => {
  [amara, halima] = await createContacts(address, 'Amara Nwosu', 'Halima Sani');
});
const picture = picturesOf('media');

/** The tests go on in the same chat, as phones take long to open. */
let pair: Promise<[Page, Page]> | undefined;

async function openPair(): Promise<[Page, Page]> {
  const amaras = await openPhoneWithContacts(app, amara, [halima]);
  // The second phone is narrower, so the pictures show the same chat at two widths.
  const halimas = await openPhoneWithContacts(app, halima, [amara], { width: 360 });
  await openChat(amaras, 'Halima Sani');
  await openChat(halimas, 'Amara Nwosu');
  return [amaras, halimas];
}

/** Picks a file in the sheet of attachments. */
async function attach(
  phone: Page,
  kind: string,
  file: { name: string; mimeType: string; buffer: Buffer },
): Promise<void> {
  await press(phone, 'Show message tools');
  await press(phone, 'Attachments');
  // Listening starts before the press that opens the chooser, or the event could be missed.
  const choosing = phone.waitForEvent('filechooser');
  await press(phone, kind);
  await (await choosing).setFiles(file);
}

test('photos and documents arrive and open', async () => {
  // The first test to get here opens the phones, later ones await the same promise. If opening
  // fails, the failed promise is kept too, so the other tests fail with it instead of trying
  // again.
  const [amaras, halimas] = await (pair ??= openPair());
  // A screenshot is a real PNG, so the photo can be shown on both phones without a file kept for
  // it.
  const photo = { name: 'bundles.png', mimeType: 'image/png', buffer: await halimas.screenshot() };
  await press(amaras, 'Show message tools');
  await press(amaras, 'Attachments');
  await picture(amaras, 'sheet');
  // The sheet was opened only for its picture; attach opens it again by itself.
  await press(amaras, 'Cancel');
  await attach(amaras, 'Photos', photo);
  await amaras.getByRole('textbox', { name: 'Caption' }).fill('Both bundles');
  await picture(amaras, 'caption');
  await press(amaras, 'Send');
  await halimas.getByText('Both bundles', { exact: true }).last().waitFor();
  await picture(amaras, 'photo-sent');
  await picture(halimas, 'photo-received');
  await press(halimas, 'Open photo');
  await halimas.getByText('bundles.png').waitFor();
  // Keeps the picture from showing a half-loaded viewer. The wait also passes if the text is
  // already gone.
  await halimas.getByText('Loading media…').waitFor({ state: 'detached' });
  await picture(halimas, 'photo-viewer');
  await press(halimas, 'Close media');

  await hold(message(halimas, 'Both bundles'));
  await press(halimas, 'Save message');
  await press(halimas, 'Chat options');
  await press(halimas, 'Saved messages');
  await halimas.getByRole('button', { name: /^Both bundles/ }).waitFor();
  await picture(halimas, 'saved');
  await press(halimas, 'Close');

  await hold(message(halimas, 'Both bundles'));
  await press(halimas, 'Forward as new message');
  await picture(halimas, 'photo-forwarded');
  await press(halimas, 'Send message');
  // Counting starts at 0, so this is the second message with the caption: the first is the photo
  // sent from here, the second its forwarded copy.
  await amaras.getByText('Both bundles', { exact: true }).nth(1).waitFor();
  await picture(amaras, 'forwarded-photo-received');

  // Four bytes are enough, because the document is only downloaded and compared by name, never
  // displayed.
  const pdf = {
    name: 'Agbada sizes.pdf',
    mimeType: 'application/pdf',
    buffer: Buffer.from('%PDF'),
  };
  await attach(amaras, 'Document', pdf);
  await picture(amaras, 'document');
  await press(amaras, 'Send document');
  const download = halimas.waitForEvent('download');
  await press(halimas, 'Open Agbada sizes.pdf');
  assert.equal((await download).suggestedFilename(), 'Agbada sizes.pdf');
  await picture(halimas, 'document-received');
});

test('a voice note plays on the other phone, in the list and in the player', async () => {
  const [amaras, halimas] = await (pair ??= openPair());
  await press(amaras, 'Show message tools');
  await press(amaras, 'Record audio note');
  // Long enough to be paused on a busy machine.
  await amaras.getByText('0:05').waitFor();
  // Has to be checked before the note is sent, as the other phone shows this only while the
  // recording goes on.
  await halimas.getByText('recording voice note...').waitFor();
  await picture(amaras, 'recording');
  await press(amaras, 'Send audio note');
  await halimas.getByText('Voice note', { exact: true }).waitFor();
  await press(halimas, 'Play voice note');
  await press(halimas, 'Pause voice note');
  await picture(halimas, 'voice-paused');
  await press(halimas, 'Resume voice note');
  // The button gets this name back when the note has played to its end, so the player opens with
  // nothing playing.
  await halimas.getByRole('button', { name: 'Play voice note' }).waitFor();
  await press(halimas, 'Speed 1x');
  await press(halimas, 'Open audio player');
  await press(halimas, 'Play');
  await picture(halimas, 'voice-player');
  await press(halimas, 'Close media');
  await picture(amaras, 'voice-sent');
});

test('a video note and a place arrive', async () => {
  const [amaras, halimas] = await (pair ??= openPair());
  // Granted in advance, since a question from the browser would stop the recording or the
  // location.
  await amaras.context().grantPermissions(['camera', 'microphone', 'geolocation']);
  await amaras.context().setGeolocation({ latitude: 6.5244, longitude: 3.3792 });
  await press(amaras, 'Show message tools');
  await press(amaras, 'Record video note');
  // The same label twice: the first press opens the camera view, this one starts filming, as the
  // running time below shows.
  await press(amaras, 'Record video note');
  await amaras.getByText('0:01').waitFor();
  await picture(amaras, 'filming');
  await press(amaras, 'Stop video note recording');
  await amaras.getByText('Preview before sending').waitFor();
  await picture(amaras, 'film-preview');
  await press(amaras, 'Send');
  await press(halimas, 'Open video note');
  await press(halimas, 'Play');
  await picture(halimas, 'film-viewer');
  await press(halimas, 'Close media');

  await press(amaras, 'Show message tools');
  await press(amaras, 'Attachments');
  await press(amaras, 'Location');
  // Finding the position takes a moment; the place can be confirmed only after that, and goes out
  // with the ordinary send button.
  await amaras.getByText('Location ready').waitFor();
  await press(amaras, 'OK');
  await press(amaras, 'Send message');
  await halimas.getByRole('button', { name: /^Shared location/ }).waitFor();
  await picture(halimas, 'place');
});

/**
 * Loads the page anew and returns to the chat, so whatever is found afterwards was not merely held
 * in the page's memory. It looks for the second person's name and therefore works only on the
 * first person's phone.
 */
async function reopenChat(phone: Page): Promise<void> {
  await phone.reload();
  await phone
    .getByRole('button', { name: /Halima Sani/ })
    .first()
    .tap();
}

test('an upload ends with its message, and a broken one is taken up again', async () => {
  const [amaras, halimas] = await (pair ??= openPair());
  const uploads = '**/storage/v1/object/chat-media/**';
  const file = { name: 'Prices.txt', mimeType: 'text/plain', buffer: Buffer.from('28,500') };
  // A handler that does nothing leaves the request hanging, so the upload is still under way when
  // its message is deleted.
  await amaras.context().route(uploads, () => {});
  // Set up before the upload starts and awaited after the deletion: the hanging request has to be
  // cancelled by it.
  const stopped = amaras.waitForEvent('requestfailed');
  await attach(amaras, 'Document', { ...file, name: 'Wrong prices.txt' });
  await press(amaras, 'Send document');
  await hold(amaras.getByText('Wrong prices.txt').last());
  await press(amaras, 'Delete for everyone');
  await press(amaras, 'Delete');
  await stopped;
  await amaras.context().unroute(uploads);

  await amaras.context().route(uploads, (route) => route.abort());
  await attach(amaras, 'Document', file);
  await press(amaras, 'Send document');
  await amaras.getByText('Upload failed').waitFor();
  await picture(amaras, 'upload-failed');
  await press(amaras, 'OK');
  // The way is cleared before Retry, or the new attempt would break off as well.
  await amaras.context().unroute(uploads);
  await press(amaras, 'Retry');
  await halimas.getByRole('button', { name: 'Open Prices.txt' }).waitFor();
  await amaras.getByText('Failed · tap Retry').waitFor({ state: 'detached' });

  // Of a large file, only what is missing goes out again, also after a restart.
  const pieces: number[] = [];
  await amaras.context().route('**/upload/resumable/*', async (route, request) => {
    // Only PATCH requests carry pieces of the file; the others, such as asking how far an upload
    // has come, go through.
    if (request.method() !== 'PATCH') return route.continue();
    pieces.push(Number(request.headers()['upload-offset']));
    // The request just noted is counted already: piece 1 passes, tries 2 to 4 break off, and from
    // the fifth on everything passes. The three failures bring up the message below, and the Retry
    // after the reload is the fifth. The route stays in place, but by then it blocks nothing.
    return pieces.length === 1 || pieces.length > 4 ? route.continue() : route.abort();
  });
  // The later keys win over those of the spread file. The size is chosen to need more than one
  // piece.
  await attach(amaras, 'Document', { ...file, name: 'Film.txt', buffer: Buffer.alloc(8_000_000) });
  await press(amaras, 'Send document');
  await amaras.getByText('Upload failed').waitFor();
  await press(amaras, 'OK');
  await reopenChat(amaras);
  await press(amaras, 'Retry');
  await halimas.getByRole('button', { name: 'Open Film.txt' }).waitFor();
  // The first piece starts at 0 and all later tries share one other offset. If the first piece
  // held 6,000,000 bytes, the list would be 0 and then 6,000,000 four times, which gives 0 and 1.
  // Starting over after the reload would add a second offset and fail.
  assert.deepEqual([pieces[0], new Set(pieces.slice(1)).size], [0, 1]);
  // The file deleted while uploading must leave no trace on the other phone, not even the mark of
  // a deleted message.
  assert.equal(await halimas.getByText(/Wrong prices|Message deleted/).count(), 0);
});

test('a file that has not gone out is still there when the page is loaded again', async () => {
  const [amaras, halimas] = await (pair ??= openPair());
  const uploads = '**/storage/v1/object/chat-media/**';
  await amaras.context().route(uploads, (route) => route.abort());
  const photo = { name: 'agbada.png', mimeType: 'image/png', buffer: await halimas.screenshot() };
  await attach(amaras, 'Photos', photo);
  await amaras.getByRole('textbox', { name: 'Caption' }).fill('The agbada');
  await press(amaras, 'Send');
  await amaras.getByText('Upload failed').waitFor();
  await press(amaras, 'OK');
  await reopenChat(amaras);
  // The upload never got through, so the photo and its caption can only come from the phone
  // itself. Retry below sends them without choosing the file again.
  await amaras.getByText('Failed · tap Retry').waitFor();
  await picture(amaras, 'kept');
  await amaras.context().unroute(uploads);
  await press(amaras, 'Retry');
  await halimas.getByText('The agbada', { exact: true }).last().waitFor();
});

test('a photo whose download keeps breaking off loads with a tap', async () => {
  const [amaras, halimas] = await (pair ??= openPair());
  const files = /\/storage\//;
  // Only the receiving phone is cut off from storage; the sender's upload goes through, so the
  // message arrives without its photo.
  await halimas.context().route(files, (route) => route.abort());
  const photo = { name: 'lace.png', mimeType: 'image/png', buffer: await amaras.screenshot() };
  await attach(amaras, 'Photos', photo);
  await press(amaras, 'Send');
  const load = halimas.getByRole('button', { name: 'Load photo' });
  await load.waitFor();
  await picture(halimas, 'photo-broken');
  await halimas.context().unroute(files);
  await load.tap();
  // The newest comes first.
  await halimas.getByRole('button', { name: 'Open photo' }).first().locator('img').waitFor();
});
