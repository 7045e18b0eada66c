import { createStore } from 'zustand/vanilla';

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
    const others = new Map(uploads.getState());
    others.delete(id);
    uploads.setState(others, true);
  }
}

/** Stops the upload of a message's file, if there is one. */
export const cancelUpload = (messageId: string): void =>
  uploads.getState().get(messageId)?.cancel();
