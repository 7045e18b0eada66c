import type { StoreApi } from 'zustand/vanilla';

import type { PresenceRecord } from '@/areas/account/profiles/presenceRecords';
import type { CallRecord } from '@/contract/calls';
import type {
  ConnectionQuality,
  MediaRoom,
  RoomListener,
  RoomPerson,
  VideoTrack,
} from '@/platform/calls/mediaRoom.types';
import type { CallPerson, NewCall } from '../records/callRecord';
import type { CallEnd } from '../records/callsRepository';

export type CallState =
  'idle' | 'calling' | 'ringing' | 'connecting' | 'connected' | 'ended' | 'declined';

export type AudioRoute = 'earpiece' | 'speaker' | 'bluetooth';

/** What the screens draw. Between calls it rests at its beginning. */
export interface CallEngineState {
  callState: CallState;
  callId: string;
  callRole: 'caller' | 'receiver' | null;
  /** Whom the call is with. */
  contact: CallPerson | null;
  isVideoCall: boolean;
  isMuted: boolean;
  isCamOff: boolean;
  audioRoute: AudioRoute;
  /** When two people began to hear each other on this phone, and when that was over. */
  connectedAt: number | null;
  endedAt: number | null;
  /** What to say of a call that has ended; "" for nothing. */
  declineReason: string;
  networkStatus: 'stable' | 'reconnecting';
  callQuality: ConnectionQuality;
  localVideoTrack: VideoTrack | null;
  /** The others in the room. */
  callParticipants: RoomPerson[];
  /** One sentence about what has just happened. */
  participantNotice: { text: string } | null;
  /** The connected call ends so that another one can be answered. */
  switchingIncomingCall: boolean;
}

/** Ends what it was given for; calling it again does nothing. */
export type End = () => void;

export interface Clock {
  now: () => number;
  after: (milliseconds: number, task: () => void) => End;
  every: (milliseconds: number, task: () => void) => End;
}

/** What the engine asks of the server. All of it may fail. */
export interface CallServer {
  /** Fails with words for the person where the two may not call each other. */
  requireRelationship: (userId: string, isVideo: boolean) => Promise<void>;
  getPresence: (userId: string) => Promise<PresenceRecord | null>;
  getLiveCall: (userId: string) => Promise<CallRecord | null>;
  createCall: (call: NewCall) => Promise<CallRecord>;
  getCall: (callId: string) => Promise<CallRecord | null>;
  /** Calls back at each change, and may do so late or twice. */
  watchCall: (callId: string, onChange: (call: CallRecord) => void) => End;
  answerCall: (callId: string, userId: string) => Promise<CallRecord | null>;
  confirmConnected: (callId: string) => Promise<CallRecord | null>;
  terminateCall: (callId: string, end: CallEnd) => Promise<CallRecord | null>;
  getRoomToken: (roomName: string) => Promise<string>;
  /** Rings the phones of the called person, also those where the app is away. */
  announceCall: (call: CallRecord) => Promise<void>;
  announceEnd: (call: CallRecord) => Promise<void>;
}

/** What the engine asks of the phone that it runs on. */
export interface CallDevice {
  startRingback: () => void;
  stopRingback: () => void;
  /** Returns the route that the phone really took. */
  openAudio: (route: AudioRoute) => Promise<AudioRoute>;
  closeAudio: () => Promise<void>;
  vibrate: (pattern: number[]) => void;
  requestPermissions: (withCamera: boolean) => Promise<boolean>;
  /** False while the phone's own ringing screen still opens: no answer may go on then. */
  prepareAnswer: () => Promise<boolean>;
  /** The call is answered, refused or over: the phone's own screen and notices of it go. */
  dismissCall: (callId: string) => Promise<void>;
  alert: (title: string, message: string) => void;
}

/** Everything around the engine, handed in so that it can run without any of it. */
export interface CallSurroundings {
  clock: Clock;
  openRoom: (listener: RoomListener) => MediaRoom;
  server: CallServer;
  device: CallDevice;
  /** The signed-in person; null while there is no session that counts. */
  me: () => CallPerson | null;
  /** Somebody called just before this phone called him: his call rings instead. */
  ring: (call: CallRecord) => void;
  /** Keeps a call that is over in the list of recent ones. */
  remember: (call: CallRecord) => void;
}

export interface CallEngine extends CallSurroundings {
  store: StoreApi<CallEngineState>;
  /** The one that shows; it may have just ended. */
  call: Call | null;
  /** All that is left to do for calls that have ended. Starting and answering wait for it. */
  cleared: Promise<unknown>;
}

/** One call of this phone, from the press on a button until nothing of it is left. */
export interface Call {
  readonly engine: CallEngine;
  readonly id: string;
  readonly me: CallPerson;
  readonly role: 'caller' | 'receiver';
  readonly contact: CallPerson;
  /** As the server had it last; null before it knew of the call. */
  record: CallRecord | null;
  /** The server is just storing the call. */
  storing: Promise<CallRecord> | null;
  room: MediaRoom;
  /** Under way, or done. */
  joining: Promise<void> | null;
  /** The own voice can be heard in the room. */
  isReady: boolean;
  /** Who has said to be ready, or not yet, by visit. */
  readiness: Map<string, boolean>;
  /** Who has said that he is about to leave, by visit. */
  goodbyes: Set<string>;
  wantsCamera: boolean;
  /** Nothing is begun for it any more, and what was begun stops. */
  isOver: boolean;
  /** What ends with the call: timers and listeners. */
  ends: Set<End>;
}
