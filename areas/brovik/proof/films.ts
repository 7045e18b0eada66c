import { PlainFailure } from '@/base/failure';
import { type Fields, fieldsOf } from '@/base/fields';
import { randomLetters } from '@/base/randomLetters';
import type { PickedMedia } from '@/platform/media/imageLibrary';
import { requestPhotoPermission, takeFilm } from '@/platform/media/imageLibrary';
import { md5OfFile } from '@/platform/security/fileHash';
import { files } from '@/platform/storage/files';
import { sessionToken } from '@/server/sessionToken';
import { hasArrived, uploadImmutableFile } from '@/server/storageUploads';
import { policies } from '../policies/policies';
import {
  type BrovikTransactionEvidence,
  type EvidenceType,
  findEvidenceOfFile,
  insertBrovikTransactionEvidence,
  type TransactionType,
} from '../records/proof/evidence';
import { partiesOf, type Transaction } from '../records/proof/transactions';
import { workspaceAlert } from '../workspace/alerts';
import { slice } from '../workspace/slices';
import { tasksOf } from '../workspace/tasks';
import type { Workspace } from '../workspace/workspace.types';

interface KeptFilm {
  uri: string;
  mime: string;
  /** In bytes. */
  size: number;
  /** In milliseconds; 0 if unknown. */
  duration: number;
  /** In milliseconds. */
  recordedAt: number;
  /** Where its upload was begun. */
  upload?: string;
}

interface Films {
  /** What is being filmed or uploaded, or was so last. */
  busyKey: string;
  /** How far each has come, or why it has failed. */
  statuses: Readonly<Record<string, string>>;
  /** Films of this phone that no order or return carries yet. Their files are kept as long. */
  kept: Readonly<Record<string, KeptFilm>>;
  /** The ids of those that the server has already. */
  stored: Readonly<Record<string, string>>;
}

/** Films of packing and opening, by what they are for: "receipt:order:BM-1". */
export const films = slice<Films>(
  'films',
  () => ({ busyKey: '', statuses: {}, kept: {}, stored: {} }),
  ['kept', 'stored'],
);

const maxSeconds = 180;
const bucket = 'brovik-evidence';

export const tellFilmStatus = (workspace: Workspace, key: string, status: string): void =>
  films.change(workspace, ({ statuses }) => ({ statuses: { ...statuses, [key]: status } }));

export const filmIsLost = 'This phone doesn’t have the video any more. Record it again.';

/** Null if the phone has lost the file, as browsers do. */
export function keptFilm(workspace: Workspace, key: string): KeptFilm | null {
  const film = films.of(workspace).kept[key];
  return film && files.isReadable(film.uri) ? film : null;
}

const without = <Value>(entries: Readonly<Record<string, Value>>, key: string) =>
  Object.fromEntries(Object.entries(entries).filter(([name]) => name !== key));

/** For films that an order or a return carries now. */
export function forgetFilm(workspace: Workspace, key: string): void {
  const film = films.of(workspace).kept[key];
  films.change(workspace, ({ kept, stored }) => ({
    kept: without(kept, key),
    stored: without(stored, key),
  }));
  if (film) files.remove(film.uri);
}

export const rememberStored = (workspace: Workspace, key: string, evidenceId: string): void =>
  films.change(workspace, ({ stored }) => ({ stored: { ...stored, [key]: evidenceId } }));

function extensionOf({ mime }: { mime: string }): string {
  if (mime.startsWith('image/')) return 'jpg';
  if (mime.includes('quicktime')) return 'mov';
  return mime.includes('webm') ? 'webm' : 'mp4';
}

interface Failure {
  /** Of the alert. */
  title: string;
  /** For errors without words of their own. */
  usual: string;
  /** Said after the reason. */
  hint?: string;
}

/** One film at a time in the whole workspace. */
export const filmTask = 'film';

/** Runs a step with a film. Null if it has failed, or while another film is under way: an alert says so. */
export async function withFilm<Result>(
  workspace: Workspace,
  key: string,
  { title, usual, hint = '' }: Failure,
  step: () => Promise<Result>,
): Promise<Result | null> {
  const { busyKey, statuses } = films.of(workspace);
  if (busyKey !== key && tasksOf(workspace).store.getState().busy.includes(filmTask)) {
    const message = `Another film comes first. ${statuses[busyKey] ?? ''}`.trim();
    workspaceAlert(workspace, 'info', title, message);
    return null;
  }
  let result: Result | null = null;
  const onFailure = (problem: string) => {
    tellFilmStatus(workspace, key, problem);
    workspaceAlert(workspace, 'error', title, `${problem}${hint}`);
  };
  await tasksOf(workspace).run({ key: filmTask, failure: usual, onFailure }, async () => {
    films.change(workspace, { busyKey: key });
    result = await step();
  });
  return result;
}

interface Recording {
  /** Goes on with the film that was taken before. */
  isRetry: boolean;
  permissionNeeded: string;
  orPhoto?: boolean;
}

/**
 * Opens the camera, and keeps what it took until `forgetFilm`. Null if the person cancels, or if there is
 * nothing to go on with.
 */
export async function recordFilm(
  workspace: Workspace,
  key: string,
  { isRetry, permissionNeeded, orPhoto = false }: Recording,
): Promise<KeptFilm | null> {
  if (isRetry) {
    const film = keptFilm(workspace, key);
    if (!film) tellFilmStatus(workspace, key, filmIsLost);
    return film;
  }
  tellFilmStatus(workspace, key, 'Opening camera…');
  if (!(await requestPhotoPermission())) throw new PlainFailure(permissionNeeded);
  const recordedAt = Date.now();
  const taken = await takeFilm(maxSeconds, orPhoto);
  if (!taken) {
    tellFilmStatus(workspace, key, 'Recording cancelled');
    return null;
  }
  const film = await keepFilm(taken, recordedAt);
  // A new film replaces the one before.
  forgetFilm(workspace, key);
  films.change(workspace, ({ kept }) => ({ kept: { ...kept, [key]: film } }));
  return film;
}

async function keepFilm(taken: PickedMedia, recordedAt: number): Promise<KeptFilm> {
  const { mime, size = 0, duration = 0 } = taken;
  const name = `${recordedAt}-${randomLetters(8)}.${extensionOf(taken)}`;
  const place = files.addressOf(`Orvanta/brovik-manager/pending-evidence/${name}`);
  return { uri: await files.keep(taken.uri, place), mime, size, duration, recordedAt };
}

interface Proof {
  type: TransactionType;
  transaction: Transaction;
  evidenceType: EvidenceType;
  /** Begins the name of the file. */
  prefix?: string;
  returnId?: string;
  policyVersion?: number;
  metadata?: Fields;
  /** Where in the app it was taken, instead of by whom. */
  takenIn?: Fields;
}

/** The version of the rules that the transaction was made under. */
function policyVersionOf(workspace: Workspace, transaction: Transaction): number {
  const snapshot = fieldsOf(transaction.policySnapshot);
  const frozen = [snapshot.disputeReturn, snapshot.disputeReturnPolicy]
    .map((rules) => Number(fieldsOf(rules).policyVersion))
    .find(Boolean);
  return frozen || policies.of(workspace).disputeReturnPolicy?.policyVersion || 0;
}

/** Hashes, uploads and registers a film, straight from its file. */
export async function storeFilm(
  workspace: Workspace,
  key: string,
  film: KeptFilm,
  proof: Proof,
): Promise<BrovikTransactionEvidence> {
  const { type, transaction, evidenceType, prefix = '', returnId, policyVersion } = proof;
  const { me } = workspace;
  tellFilmStatus(workspace, key, 'Uploading evidence…');
  const fileHash = await md5OfFile(film.uri);
  if (!fileHash) {
    throw new PlainFailure(
      'Orvanta could not calculate the evidence file hash. Evidence was not submitted.',
    );
  }
  // The same for each try: what has arrived of an earlier one isn't sent again.
  const path = `${me}/${type}/${transaction.id}/${prefix}${film.recordedAt}.${extensionOf(film)}`;
  const earlier = await findEvidenceOfFile(path);
  if (earlier) {
    rememberStored(workspace, key, earlier.id);
    return earlier;
  }
  if (!(await hasArrived(bucket, path))) {
    const sending = uploadImmutableFile(bucket, path, film.uri, film.mime, {
      resumption: {
        address: film.upload ?? '',
        keep: (upload) =>
          films.change(workspace, ({ kept }) => ({
            kept: { ...kept, [key]: { ...film, upload } },
          })),
      },
      onProgress: (share) =>
        tellFilmStatus(workspace, key, `Uploading evidence… ${Math.floor(share * 100)}%`),
    });
    // Perhaps only the last answer was lost.
    await sending.catch(async (error) => {
      if (!(await hasArrived(bucket, path))) throw error;
    });
  }
  const evidence = await insertBrovikTransactionEvidence({
    transactionType: type,
    ...partiesOf(type, transaction),
    evidenceType,
    returnId: returnId ?? null,
    storageBucket: bucket,
    storagePath: path,
    mimeType: film.mime,
    durationSeconds: film.duration > 0 ? film.duration / 1000 : null,
    fileSize: film.size,
    fileHash,
    recordingTimestamp: new Date(film.recordedAt).toISOString(),
    policyVersion: policyVersion ?? policyVersionOf(workspace, transaction),
    deviceSessionEvidence: proof.takenIn ?? {
      platform: 'android',
      sessionPresent: Boolean(sessionToken()),
      actorUid: me,
    },
    metadata: { ...proof.metadata, deliveryMethod: transaction.deliveryMethod },
    createdByUid: me,
  });
  rememberStored(workspace, key, evidence.id);
  return evidence;
}
