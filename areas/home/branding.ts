/*
 * Keeps the dashboard's logo as a stored record and a downloaded picture. For a day after a check
 * the record alone answers; later, or when forced, refresh asks the server with the known etag,
 * downloads a changed picture and stores a new record. Callers get the local file if it is
 * readable and otherwise the remote address. If refresh fails, the record read at its start still
 * answers.
 */
import { singleFlight } from '@/base/async';
import { appBranding } from '@/contract/telemetry';
import { files } from '@/platform/storage/files';
import { askIfChanged } from '@/server/ask';
import { type LogoRecord, logoFolder, logoKey } from './storedKeys';

const validity = 24 * 60 * 60 * 1000;
/**
 * Also fills in fields that a stored record lacks. A checkedAt of 0 means that no check has
 * succeeded yet.
 */
const unknownLogo: LogoRecord = { version: 0, etag: '', checkedAt: 0, url: '', localUri: '' };

async function readRecord(): Promise<LogoRecord> {
  return { ...unknownLogo, ...(await logoKey.get().catch(() => null)) };
}

const isReadable = (uri: string) => uri !== '' && files.isReadable(uri);

const logoOf = ({ url, localUri }: LogoRecord) => (isReadable(localUri) ? localUri : url.trim());

/** The last known logo; "" for the app's own. */
export const getCachedDashboardHeaderLogo = async () => logoOf(await readRecord());

/** Checks for a new logo at most once a day unless forced. On failure returns the last one. */
export async function loadDashboardHeaderLogo(force = false): Promise<string> {
  const known = await readRecord();
  const isFresh = known.checkedAt > 0 && Date.now() - known.checkedAt < validity;
  return isFresh && !force ? logoOf(known) : refresh();
}

/**
 * Calls made during a running refresh share its result, so two downloads can't write the same
 * file.
 */
const refresh = singleFlight(async () => {
  const known = await readRecord();
  try {
    const found = await askForLogo(known);
    await logoKey.set(found);
    return logoOf(found);
  } catch {
    // Nothing is stored after a failed check, so checkedAt stays old and an overdue check is tried
    // again on the next call.
    return logoOf(known);
  }
});

async function askForLogo(known: LogoRecord): Promise<LogoRecord> {
  const answer = await askIfChanged(appBranding, known.etag);
  const checkedAt = Date.now();
  // Unchanged on the server: just the time of the check moves on.
  if (!answer) return { ...known, checkedAt };
  const { etag, reply } = answer;
  const { version, status, dashboardHeaderLogoUrl } = reply.branding;
  const url = status.toLowerCase() === 'active' ? dashboardHeaderLogoUrl.trim() : '';

  if (!url) {
    if (known.localUri) files.remove(known.localUri);
    return { version, etag, checkedAt, url, localUri: '' };
  }
  // The address decides, not the version: if version 4 keeps the address of version 3, the file of
  // version 3 stays in use.
  if (url === known.url && isReadable(known.localUri)) {
    return { ...known, version, etag, checkedAt };
  }
  const localUri = await download(url, version, known.localUri);
  if (localUri) return { version, etag, checkedAt, url, localUri };
  // Without an etag the next check gets a full answer, and tries the download again.
  const shown = isReadable(known.localUri) ? known : { url, localUri: '' };
  // A readable old logo keeps its own address too, so the next check still sees the new address as
  // different.
  return { version, etag: '', checkedAt, url: shown.url, localUri: shown.localUri };
}

/** The file's name contains the version, so a new logo gets a new file. */
async function download(url: string, version: number, previousUri: string): Promise<string> {
  // The query is cut off first, so "logo.JPG?size=2" ends in jpg.
  const [path = ''] = url.split('?');
  const extension = /\.(png|jpe?g|webp)$/i.exec(path)?.[1]?.toLowerCase() ?? 'png';
  const name = `dashboard-v${version}`;
  const target = logoFolder.addressOf(`${name}.${extension}`);
  if (files.isReadable(target)) return target;
  // Downloaded under another name and then moved, so a broken download can't pass for a finished
  // file in the check above.
  const unfinished = logoFolder.addressOf(`${name}.download`);
  try {
    await files.download(url, unfinished);
    if (!files.isReadable(unfinished)) throw new Error('The logo is empty.');
    await files.move(unfinished, target);
    // The old file goes once the new one is in place, unless both have the same name.
    if (previousUri && previousUri !== target) files.remove(previousUri);
    return target;
  } catch {
    files.remove(unfinished);
    return '';
  }
}
