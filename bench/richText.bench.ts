import type { FrameLocator } from 'playwright-core';

import { openChat, openPhoneWithContacts } from '@/e2e/chats';
import { type App, createPerson, runDevActionAt } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { openWebApp } from './setup/webApp';

/** As large as the copies that the editor shows of pictures. */
const picture = `data:image/webp;base64,${'A'.repeat(30_000)}`;

/** A draft of so many words in paragraphs of fifty, with a picture in each of the first. */
function draftOf(words: number, pictures: number): string {
  const text = 'the cloth came in today '.repeat(10);
  const content = Array.from({ length: Math.max(1, words / 50) }, (_, place) => ({
    type: 'paragraph',
    content: [
      ...(words ? [{ type: 'text', text }] : []),
      ...(place < pictures
        ? [{ type: 'inline_image', attrs: { src: picture, mediaUrl: `https://a.b/${place}` } }]
        : []),
    ],
  }));
  return JSON.stringify({ document: { type: 'doc', content }, plainText: text, richMode: true });
}

/** The editor of a chat that holds this draft. */
async function openEditor(app: App, draft: string): Promise<FrameLocator> {
  const [ann, bob] = [
    await createPerson(app.address, 'Ann'),
    await createPerson(app.address, 'Bob'),
  ];
  await runDevActionAt(app.address, 'people/connect', ann.id, bob.id);
  const key = `orvanta:chat:rich-draft:v1:${ann.id}:${[ann.id, bob.id].sort().join('_')}`;
  const phone = await openPhoneWithContacts(app, ann, [bob], { entries: { [key]: draft } });
  await openChat(phone, 'Bob');
  const editor = phone.frameLocator('iframe');
  await editor.getByRole('textbox').press('Control+End');
  return editor;
}

/** The milliseconds from a key press until its letter is drawn, on average while somebody types. */
async function keyPress(editor: FrameLocator): Promise<number> {
  const text = editor.getByRole('textbox');
  await text.evaluate((field) => {
    const times: number[] = [];
    Object.assign(window, { times });
    field.onkeydown = ({ timeStamp }) =>
      requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - timeStamp)));
  });
  await text.pressSequentially('as people type words', { delay: 60 });
  const times = await text.evaluate(() => (window as unknown as { times: number[] }).times);
  return times.reduce((sum, time) => sum + time, 0) / times.length;
}

export const rows: Rows = async () => {
  const app = await openWebApp();
  const long = await openEditor(app, draftOf(5000, 10));
  const empty = await openEditor(app, draftOf(0, 0));
  const ratio = await leastRatio(
    () => keyPress(long),
    () => keyPress(empty),
  );
  await app.close();
  return [
    {
      what: 'A key press in a message of 5,000 words with ten pictures',
      comparedWith: 'one in an empty message',
      ratio,
      limit: 2,
    },
  ];
};
