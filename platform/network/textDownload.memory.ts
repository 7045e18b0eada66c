/*
 * Fetches the text in one go without reporting progress, and rejects unless the status is 200 to
 * 299.
 */
import type { DownloadText } from './textDownload.types';

export const downloadText: DownloadText = async (url, { headers }) => {
  const response = await fetch(url, { headers });
  if (!response.ok) throw new Error(`The file could not be downloaded (${response.status}).`);
  return response.text();
};
