/*
 * Sends the bytes of one piece of evidence to the upload path filled in with its id, then hands
 * the reply to readReply. One internal abort controller ends the request for either of two causes,
 * a stall or the caller's signal, and the catch block tells them apart.
 */
import { storeUpload } from '@/contract/verification/paths';
import { putBytes } from '@/platform/network/byteUpload';
import { fillPath } from '@/server/ask';
import { requireOrvantaAuthHeaders } from '@/server/headers';
import { failures, functionUrl, readReply } from './request';

/** In milliseconds without progress. */
const longestPause = 60_000;

/**
 * Gives null for a body that isn't JSON, so readReply still runs and no SyntaxError escapes from
 * here.
 */
const parse = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
};

/** Uploads the content of an authorised upload. Only fails if it makes no progress for a minute. */
export async function uploadHumanVerificationEvidence(
  uploadId: string,
  bytes: Uint8Array,
  mimeType: string,
  signal?: AbortSignal,
): Promise<void> {
  // A listener added to a signal that has already aborted never runs, so this case must be tested
  // first.
  if (signal?.aborted) throw new Error('The upload was cancelled.');
  const headers = { ...requireOrvantaAuthHeaders(), 'Content-Type': mimeType };
  const stop = new AbortController();
  const cancel = () => stop.abort();
  let timer = setTimeout(cancel, longestPause);
  // Each report of progress starts a full new minute, so a ten-minute upload goes on while no gap
  // reaches 60 seconds.
  const onProgress = () => {
    clearTimeout(timer);
    timer = setTimeout(cancel, longestPause);
  };
  signal?.addEventListener('abort', cancel);
  try {
    const { address } = fillPath(storeUpload.path, { id: uploadId });
    const reply = await putBytes(functionUrl(address), {
      headers,
      bytes,
      onProgress,
      signal: stop.signal,
    });
    readReply(reply.ok, parse(await reply.text()), 'upload');
  } catch (error) {
    // Both causes abort the same controller, but a stall leaves the caller's signal untouched.
    const isStalled = stop.signal.aborted && !signal?.aborted;
    throw isStalled ? new Error(failures.upload) : error;
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', cancel);
  }
}
