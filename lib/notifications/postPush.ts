import { postToApi } from '../session/postToApi';

const deadline = 8000;

/** Asks the service to notify others. Without a token, the body itself has to prove the right to. */
export async function postPush(name: string, body: object, token = ''): Promise<void> {
  const { isOk, status } = await postToApi(`/push/${name}`, body, { token, deadline });
  if (!isOk) throw new Error(`Notification dispatch failed (${status})`);
}
