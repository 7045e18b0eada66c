import { createStore } from 'zustand/vanilla';

import { files } from '@/platform/storage/files';

interface Upload {
  conversationId: string;
  cancel: () => void;
  /** What has gone out, from 0 to 1. */
  progress: number;
}

/** The files that are on their way, by the id of their message. They go on when the chat closes. */
export const uploads = createStore<ReadonlyMap<string, Upload>>(() => new Map());

/** Keeps the file listed while the task runs. */
export async function trackUpload<Result>(
  { id, conversationId }: { id: string; conversationId: string },
  task: (onProgress: (progress: number) => void, signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const control = new AbortController();
  const cancel = () => control.abort();
  const report = (progress: number) =>
    uploads.setState(
      new Map(uploads.getState()).set(id, { conversationId, progress, cancel }),
      true,
    );
  report(0);
  try {
    return await task(report, control.signal);
  } finally {
    // The file may have been encrypted only after the upload was cancelled.
    if (control.signal.aborted) dropSealedFile(id);
    const others = new Map(uploads.getState());
    others.delete(id);
    uploads.setState(others, true);
  }
}

/** A file as it goes out. Encrypted anew it would be another one. */
interface SealedFile {
  key: string;
  uri: string;
  /** Where its upload was begun. */
  address: string;
}

/** Files whose upload broke off, by the id of their message: the next try sends only what is missing. */
const broken = new Map<string, SealedFile>();

/** Gives the task the file of an earlier try, or a new one, and keeps it until the task has worked. */
export async function withSealedFile<Result>(
  messageId: string,
  seal: () => Promise<SealedFile>,
  task: (file: SealedFile) => Promise<Result>,
): Promise<Result> {
  const file = broken.get(messageId) ?? (await seal());
  broken.set(messageId, file);
  const result = await task(file);
  dropSealedFile(messageId);
  return result;
}

function dropSealedFile(messageId: string): void {
  const file = broken.get(messageId);
  if (file) files.remove(file.uri);
  broken.delete(messageId);
}

/** Stops the upload of a message's file, if there is one, and forgets what was left of it. */
export function cancelUpload(messageId: string): void {
  uploads.getState().get(messageId)?.cancel();
  dropSealedFile(messageId);
}
