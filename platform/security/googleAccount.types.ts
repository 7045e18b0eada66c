/** The Google account of a phone's owner, by way of Google Play services. */
interface GoogleAccount {
  /** Null if people can sign in here. Rejects in builds without the facility. */
  findObstacle(): Promise<string | null>;
  /** Asks the person. Returns an access token, or what they have refused. */
  signIn(): Promise<{ accessToken: string } | 'sign-in refused' | 'scope refused'>;
  /** An access token for the person who has signed in before; null if nobody has. */
  renew(): Promise<string | null>;
  signOut(): Promise<void>;
}

/** Null in browsers, which have no Play services. */
export type OpenGoogleAccount = (scope: string) => GoogleAccount | null;
