import { createStore } from 'zustand/vanilla';

interface Upload {
  conversationId: string;
  /** What has gone out, from 0 to 1. */
  progress: number;
}

/** The files that are on their way, by the id of their message. They go on when the chat closes. */
export const uploads = createStore<ReadonlyMap<string, Upload>>(() => new Map());

/** Keeps the file listed while the task runs. */
export async function trackUpload<Result>(
  { id, conversationId }: { id: string; conversationId: string },
  task: (onProgress: (progress: number) => void) => Promise<Result>,
): Promise<Result> {
  const report = (progress: number) =>
    uploads.setState(new Map(uploads.getState()).set(id, { conversationId, progress }), true);
  report(0);
  try {
    return await task(report);
  } finally {
    const others = new Map(uploads.getState());
    others.delete(id);
    uploads.setState(others, true);
  }
}

export const isUploadingTo = (conversationId: string, all = uploads.getState()): boolean =>
  [...all.values()].some((upload) => upload.conversationId === conversationId);
