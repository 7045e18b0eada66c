import { withSignal } from '@/base/async';
import { type Fields, fieldsOf, textOf } from '@/base/fields';

/** The one file of each person. */
export const backupFileName = 'Orvanta-Pro-Backup.json';

interface CloudFile {
  id: string;
  address: string;
  headers?: Record<string, string>;
  /** In bytes. */
  size: number;
  /** As the cloud writes it. */
  changedAt: string;
}

/** The person who has signed in to a cloud. */
export interface CloudUser {
  id: string;
  /** In lower case; "" if the cloud doesn't tell. */
  email: string;
  name: string;
}

/** How the app gets into a person's account. Access tokens are never stored. */
export interface CloudSignIn {
  /** Asks the person. Returns an access token. */
  signIn(): Promise<string>;
  /** Without asking. Null if the person has to sign in again. */
  renew(): Promise<string | null>;
  /** Never fails. */
  signOut(): Promise<void>;
}

/** A cloud with a folder that only the app uses. */
export interface Cloud extends CloudSignIn {
  company: string;
  /** For sentences: "Google Drive". */
  name: string;
  destination: string;
  readUser(accessToken: string): Promise<CloudUser>;
  findBackup(accessToken: string): Promise<CloudFile | null>;
  /** Returns the address for the pieces of a new backup, which replaces the old one. */
  startUpload(accessToken: string, old: CloudFile | null): Promise<string>;
}

interface CloudRequest {
  accessToken: string;
  method?: string;
  body?: object;
}

interface CloudReply {
  isOk: boolean;
  status: number;
  fields: Fields;
  /** Where to continue. */
  location: string;
}

const timeout = 30_000;

export const askCloud = (
  address: string,
  { accessToken, method = 'GET', body }: CloudRequest,
): Promise<CloudReply> =>
  withSignal(
    async (signal) => {
      const response = await fetch(address, {
        method,
        headers: {
          Authorization: `Bearer ${accessToken}`,
          ...(body && { 'Content-Type': 'application/json' }),
        },
        body: body && JSON.stringify(body),
        signal,
      });
      return {
        isOk: response.ok,
        status: response.status,
        fields: fieldsOf(await response.json().catch(() => null)),
        location: response.headers.get('location') ?? '',
      };
    },
    timeout,
    'The cloud did not answer in time.',
  );

/** What the cloud says about a failure; "" if nothing. */
export const detailOf = ({ fields }: CloudReply): string => textOf(fieldsOf(fields.error).message);

export function requireOk(reply: CloudReply, failure: string): CloudReply {
  if (reply.isOk) return reply;
  throw new Error(detailOf(reply) || `${failure} (${reply.status})`);
}
