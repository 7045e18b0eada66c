import type { StoreApi } from 'zustand/vanilla';

import type { PresenceRecord } from '@/areas/account/profiles/presenceRecords';
import type { CallRecord } from '@/contract/calls';
import type {
  CameraFacing,
  ConnectionQuality,
  MediaRoom,
  RoomListener,
  RoomPerson,
  VideoTrack,
} from '@/platform/calls/mediaRoom.types';
import type { CallPerson, NewCall } from '../records/callRecord';
import type { CallEnd } from '../records/callsRepository';
import type { CallHealth, DeviceHealth, PeerHealth } from './health/health.types';

export type CallState =
  'idle' | 'calling' | 'ringing' | 'connecting' | 'connected' | 'ended' | 'declined';

/** Somebody else who takes part in a call, or was called into it. */
export interface CallParticipant {
  ovUserId: string;
  name: string;
  /** "notified" is a member of a group whom its call is ringing. Only the host knows of these. */
  status: 'joined' | 'invited' | 'notified';
  /** "" if this phone doesn't know it, or must not. */
  phone: string;
  /** Only the inviter may see the number. */
  isNumberHidden: boolean;
  /** Who has called them into this call, if it wasn't this phone. */
  inviterUid?: string;
}

export type AudioRoute = 'earpiece' | 'speaker' | 'bluetooth';

/** Where the sound of a call can go now. */
export interface AudioRoutes extends Record<AudioRoute, boolean> {
  /** The name of the headset. */
  bluetoothName: string;
}

/** What the screens show. */
export interface CallEngineState {
  callState: CallState;
  callId: string;
  callRole: 'caller' | 'receiver' | null;
  /** The other person, or the group. */
  contact: CallPerson | null;
  isVideoCall: boolean;
  isMuted: boolean;
  isCamOff: boolean;
  audioRoute: AudioRoute;
  audioRoutes: AudioRoutes;
  /** When this phone connected and left, in its own time. */
  connectedAt: number | null;
  endedAt: number | null;
  /** Why the call has ended, as text for people, or "". */
  declineReason: string;
  networkStatus: 'stable' | 'reconnecting';
  callQuality: ConnectionQuality;
  /** What another phone has last told about itself. */
  remoteCallHealth: CallHealth | null;
  /** The others' videos return after an interruption. */
  videoRecovering: boolean;
  localVideoTrack: VideoTrack | null;
  cameraFacing: CameraFacing;
  isScreenSharing: boolean;
  /** Everyone else in the room. */
  callParticipants: RoomPerson[];
  /** People who were called into this call, also after they have joined. See `participantsOf`. */
  callInvitees: CallParticipant[];
  /** In an audio call, the other person has turned on the camera. */
  isVideoOffered: boolean;
  /** The call continues in a bubble above the rest of the app. */
  isMinimised: boolean;
  liveCaptionsEnabled: boolean;
  /** The last words that were said, or "". */
  liveCaptionText: string;
  /** A text about a recent event. */
  participantNotice: { text: string } | null;
  /** This phone is answering, until it is in the call's room. */
  answeringCall: boolean;
  /** The connected call is ending because another one is being answered. */
  switchingIncomingCall: boolean;
}

/** Stops a timer or listener. Further calls do nothing. */
export type End = () => void;

export interface Clock {
  now: () => number;
  after: (milliseconds: number, task: () => void) => End;
  every: (milliseconds: number, task: () => void) => End;
}

/** The engine's requests to the server. Each of them may fail. */
export interface CallServer {
  /** Throws an error with a message for people if the two can't call each other. */
  requireRelationship: (userId: string, isVideo: boolean) => Promise<void>;
  getPresence: (userId: string) => Promise<PresenceRecord | null>;
  getLiveCall: (userId: string) => Promise<CallRecord | null>;
  getGroupMembers: (groupId: string) => Promise<CallPerson[]>;
  createCall: (call: NewCall) => Promise<CallRecord>;
  getCall: (callId: string) => Promise<CallRecord | null>;
  /** The calls by which this person has called others into the room. */
  getPlacedCalls: (userId: string, roomName: string) => Promise<CallRecord[]>;
  /** Changes may arrive late or twice. */
  watchCall: (callId: string, onChange: (call: CallRecord) => void) => End;
  answerCall: (callId: string, userId: string) => Promise<CallRecord | null>;
  /** Lets this person into the running call of their group. Null if there is none. */
  enterGroupCall: (groupId: string) => Promise<CallRecord | null>;
  confirmConnected: (callId: string) => Promise<CallRecord | null>;
  terminateCall: (callId: string, end: CallEnd) => Promise<CallRecord | null>;
  getRoomToken: (roomName: string) => Promise<string>;
  /** Sends a push that rings phones on which the app isn't open. Never fails. */
  announceCall: (call: CallRecord) => Promise<void>;
  /** Sends a push that ends the ringing there, also after an answer. Never fails. */
  announceEnd: (call: CallRecord) => Promise<void>;
}

/** The engine's access to the phone. */
export interface CallDevice {
  startRingback: () => void;
  stopRingback: () => void;
  /** Returns the route that is used, as a headset may be gone. */
  openAudio: (route: AudioRoute) => Promise<AudioRoute>;
  closeAudio: () => Promise<void>;
  findAudioRoutes: () => Promise<AudioRoutes>;
  /** Never fails: what the phone doesn't tell is unknown. */
  readHealth: () => Promise<DeviceHealth>;
  /** Whether a mobile call has just rung. Answers true only once for each. */
  takeMobileCall: () => Promise<boolean>;
  vibrate: (pattern: number[]) => void;
  /** Plays the tone of a key of a telephone, to this person only. */
  playKeyTone: (key: string) => void;
  requestPermissions: (withCamera: boolean) => Promise<boolean>;
  /** False while Android's ringing screen is still opening: the call can't be answered yet. */
  prepareAnswer: () => Promise<boolean>;
  /** Removes the call's ringing screens and notifications. */
  dismissCall: (callId: string) => Promise<void>;
  alert: (title: string, message: string) => void;
}

/** How a call has ended here, until the server has confirmed it. */
export interface KeptEnd extends CallEnd {
  callId: string;
  endedAt: number;
}

/** The ends that the phone remembers, also over a restart of the app. Never fails. */
export interface KeptEnds {
  /** Replaces what is kept under a call's id. */
  set: (callId: string, ends: KeptEnd[]) => Promise<void>;
  /** The ends of calls in which this phone is no longer. */
  all: () => Promise<{ callId: string; ends: KeptEnd[] }[]>;
}

/** Everything that the engine depends on. Tests pass their own. */
export interface CallSurroundings {
  clock: Clock;
  openRoom: (listener: RoomListener) => MediaRoom;
  server: CallServer;
  device: CallDevice;
  keptEnds: KeptEnds;
  /** The signed-in person; null without a valid session. */
  me: () => CallPerson | null;
  /** What this person calls somebody, or else the name that is given. */
  nameOf: (userId: string, name: string) => string;
  /** Rings for a call from the contact whom this phone was about to call. */
  ring: (call: CallRecord) => void;
  /** Adds a finished call to the recent calls. */
  remember: (call: CallRecord) => void;
}

export interface CallEngine extends CallSurroundings {
  store: StoreApi<CallEngineState>;
  /** The call that the state belongs to. It may have ended already. */
  call: Call | null;
  /** Resolves when earlier calls are cleaned up. Starting and answering wait for it. */
  cleared: Promise<unknown>;
}

/** One call, from pressing a button until everything is cleaned up. */
export interface Call {
  readonly engine: CallEngine;
  readonly id: string;
  readonly me: CallPerson;
  readonly role: 'caller' | 'receiver';
  readonly contact: CallPerson;
  /** The latest record from the server; null before the first, and always for the host of a group. */
  record: CallRecord | null;
  /** The calls by which this phone has called others into the room, by id. */
  placed: Map<string, CallRecord>;
  room: MediaRoom;
  /** Null until the phone starts to join. */
  joining: Promise<void> | null;
  /** This phone has joined with its microphone. */
  isReady: boolean;
  /** It has lost the room, and is joining again. */
  isReturning: boolean;
  /** What other phones have reported about themselves, by visit. */
  readiness: Map<string, boolean>;
  /** People who have said that they leave, or were away for long, until they return. */
  goodbyes: Set<string>;
  wantsCamera: boolean;
  /** What this phone has last told about itself. */
  ownHealth: DeviceHealth | null;
  /** What others have told, by person. */
  peers: Map<string, PeerHealth>;
  /** Check it after each await. */
  isOver: boolean;
  /** Stop the call's timers and listeners. */
  ends: Set<End>;
}
