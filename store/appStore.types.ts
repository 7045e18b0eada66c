import type { EnvironmentName } from '@/config/environment';
import type { CallRecord } from '@/contract/calls';

/** The signed-in account. Other fields that a writer hands over are kept as well. */
export interface SessionUser {
  uid: string;
  ovUserId: string;
  apiSessionToken?: string;
  apiSessionExpiresAt?: string;
  name?: string;
  display_name?: string;
  phone?: string;
  avatar?: string;
  photo_url?: string;
  referralCode?: string;
  referredBy?: string;
  status?: string;
  verified?: boolean;
  adminRoles?: string[];
  commanderRoles?: string[];
  adminStatus?: string;
  commanderStatus?: string;
  commandCenterEnabled?: boolean;
  commanderLevel?: string;
  /** The server revoked this device: the account stays closed until that is lifted. */
  localAccessRevoked?: boolean;
  [field: string]: unknown;
}

export interface ProfileIdentityEntry {
  ovUserId: string;
  name: string;
  avatar: string;
  updatedAt: number;
  [field: string]: unknown;
}

/** A call that came in during another one, and until when it may wait. */
export interface WaitingCall extends CallRecord {
  waitingUntil: number;
}

interface LegacyMakUpgrade {
  verificationId: string;
  mak: string;
  makIssuanceToken: string;
  journey: 'existing_user_mak_setup';
}

export interface Preferences {
  theme: string;
  ringtone: string;
  incomingRingtoneMode: string;
  incomingRingtoneUri: string;
  incomingRingtoneTitle: string;
  callWaitingMode: string;
  callWaitingSeconds: number;
  blockCellularDuringOrvantaCall: boolean;
  silenceOtherCallingAppsDuringOrvantaCall: boolean;
}

/** What lives in memory only and starts anew with each load. */
export interface RuntimeState {
  onlineSessionOwner: string;
  onlineSessionToken: string;
  onlineRecoveryRequired: boolean;
  onlineRecoveryRequested: boolean;
  /** Somebody has signed in to the account on another phone, which ended the session here. */
  isOpenElsewhere: boolean;
  networkAvailable: boolean;
  /** The call that rings. */
  incomingCall: CallRecord | null;
  waitingIncomingCall: WaitingCall | null;
  /** The person has answered a call, or got an answer. */
  callBusy: boolean;
  /** The ids of the others in that call. */
  callCompany: readonly string[];
  profileIdentityById: Record<string, ProfileIdentityEntry>;
}

export interface AppState extends Preferences, RuntimeState {
  user: SessionUser | null;
  legacyMakUpgrade: LegacyMakUpgrade | null;
  storageEnvironment?: EnvironmentName;
}

/** What names a person, under any of the names that records have for it. */
export interface IdentityPatch {
  ovUserId?: string;
  uid?: string;
  id?: string;
  name?: string;
  display_name?: string;
  avatar?: string;
  photo_url?: string;
  updatedAt?: number;
}

export interface AppActions {
  setOnlineSessionState(
    owner: string,
    token: string,
    recoveryRequired: boolean,
    networkAvailable: boolean,
    isOpenElsewhere?: boolean,
  ): void;
  requestOnlineRecovery(isRequested: boolean): void;
  setLegacyMakUpgrade(upgrade: LegacyMakUpgrade | null): void;
  setUser(user: SessionUser | null | undefined): void;
  updateUser(patch: Partial<SessionUser>): void;
  setTheme(theme: string): void;
  setRingtone(id: string): void;
  setIncomingRingtoneMode(mode: string): void;
  setIncomingRingtone(uri: string, title: string): void;
  setIncomingCall(call: CallRecord | null): void;
  setCallBusy(isBusy: boolean): void;
  setCallCompany(userIds: readonly string[]): void;
  setCallWaitingMode(mode: string): void;
  setCallWaitingSeconds(seconds: unknown): void;
  setWaitingIncomingCall(call: WaitingCall | null): void;
  setBlockCellularDuringOrvantaCall(isOn: boolean): void;
  setSilenceOtherCallingAppsDuringOrvantaCall(isOn: boolean): void;
  upsertProfileIdentities(identities: readonly IdentityPatch[]): void;
  setProfileIdentity(id: string, patch: IdentityPatch): void;
}
