/*
 * Measures how long backing up and restoring take, and how long they block the thread, against
 * plainly reading or writing a file of the same size. The conversations are saved first, then one
 * backup is made, whose text serves as the file for the comparisons. The rows run in order, and
 * the restores use the backups that the earlier rows made.
 */
import { saveLocalMessages } from '@/areas/messages/localMessages';
import { createBackup, listBackups, restoreBackup } from '@/areas/settings/backup/localBackups';
import { backupKey, importedBackupKey } from '@/areas/settings/storedKeys';
import { leastRatio, type Rows, timeRatio } from './measure';

const owner = 'ann';
/**
 * 100 conversations of 1,000 messages are the 100,000 that the rows name, so the numbers and the
 * texts change together.
 */
const conversations = 100;
const messagesEach = 1000;

const messageAt = (ts: number) => ({
  id: `message ${ts}`,
  senderOvUserId: ts % 2 ? owner : 'bob',
  ts,
  status: 'read' as const,
  text: 'A sentence as people write them to each other.',
});

/** The longest time, in milliseconds, for which the screen could not react meanwhile. */
async function longestPause(task: () => Promise<unknown>): Promise<number> {
  let longest = 0;
  let last = performance.now();
  const note = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
  };
  // The timer can't fire while code blocks the thread: after a block of 200 ms, the next note
  // finds a gap of about 200.
  const timer = setInterval(note, 1);
  await task();
  // Counts the last stretch too, as the task may end before the timer fires again.
  note();
  clearInterval(timer);
  return longest;
}

export const rows: Rows = async () => {
  const messages = Array.from({ length: messagesEach }, (_, ts) => messageAt(ts));
  for (let count = 0; count < conversations; count++) {
    await saveLocalMessages(owner, `conversation ${count}`, messages);
  }
  const { backupId } = await createBackup(owner);
  const text = (await backupKey.of(owner, backupId).get()) ?? '';
  // Not the backup itself, as later ones replace it.
  const copy = importedBackupKey.of(owner, backupId);
  await copy.set(text);
  // Parsed ahead, so that writeFile measures only turning it into text and storing it.
  const file = JSON.parse(text);
  const readFile = async () => JSON.parse((await copy.get()) ?? '');
  const writeFile = () => copy.set(JSON.stringify(file));
  const copyFile = async () => copy.set(JSON.stringify(await readFile()));
  // Looks up the backup each time, since an id kept from the start may have been replaced by then.
  const restoreLatest = async () => {
    const [latest] = await listBackups(owner);
    return restoreBackup(owner, latest?.backupId ?? '');
  };
  return [
    {
      what: 'Backing up 100,000 messages',
      comparedWith: 'reading and writing the same file',
      ratio: await timeRatio(() => createBackup(owner), copyFile),
    },
    {
      what: 'Restoring 100,000 messages',
      comparedWith: 'reading and writing the same file',
      ratio: await timeRatio(restoreLatest, copyFile),
    },
    {
      what: 'The longest pause of the screen while 100,000 messages are backed up',
      comparedWith: 'writing the file',
      ratio: await leastRatio(
        () => longestPause(() => createBackup(owner)),
        () => longestPause(writeFile),
      ),
      limit: 3,
    },
    {
      what: 'The longest pause of the screen while 100,000 messages are restored',
      comparedWith: 'reading the file',
      ratio: await leastRatio(
        () => longestPause(restoreLatest),
        () => longestPause(readFile),
      ),
      limit: 3,
    },
  ];
};
