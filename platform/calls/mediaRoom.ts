import type {
  ConnectionState,
  LocalTrack,
  LocalVideoTrack,
  Participant,
  Room,
  RoomOptions,
  Track,
} from 'livekit-client';

import { keyedQueue, withDeadline } from '@/base/async';
import type {
  CameraFacing,
  OpenMediaRoom,
  RoomPerson,
  RoomView,
  VideoTrack,
} from './mediaRoom.types';
import { playVoice } from './playVoice';
import { watchLine } from './watchLine';

/** It is large, so it is loaded with the first call. */
export const loadMediaClient = () => import('livekit-client');

type Client = Awaited<ReturnType<typeof loadMediaClient>>;
type Source = 'microphone' | 'camera';

const maxReconnectTime = 30_000;
/** In ms. The client waits up to 15 seconds each for the server and for the first sound. */
const maxJoinTime = 35_000;

const roomOptions = ({ VideoPreset }: Client): RoomOptions => ({
  // By default, the client waits up to 7 seconds between attempts.
  reconnectPolicy: {
    nextRetryDelayInMs: ({ retryCount, elapsedMs }) =>
      elapsedMs < maxReconnectTime ? Math.min(retryCount * 300, 1000) : null,
  },
  // The media server doesn't know it: trying it first would delay each call.
  singlePeerConnection: false,
  adaptiveStream: true,
  dynacast: true,
  publishDefaults: {
    simulcast: true,
    degradationPreference: 'balanced',
    videoSimulcastLayers: [
      new VideoPreset(320, 180, 90_000, 10),
      new VideoPreset(640, 360, 250_000, 15),
    ],
  },
});

/**
 * Leaves a room that stays cut off: on a line that is up and carries nothing, a request of the client's own may
 * never end, and no attempt follows.
 */
function leaveWhenCutOff(room: Room): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  room.on('connectionStateChanged', (state) => {
    if (/reconnecting/i.test(state)) {
      timer ??= setTimeout(() => void room.disconnect(), maxReconnectTime);
      return;
    }
    clearTimeout(timer);
    timer = undefined;
  });
}

/** The events that change the room's state. */
const changes = [
  'signalReconnecting',
  'reconnecting',
  'reconnected',
  'disconnected',
  'participantConnected',
  'participantDisconnected',
  'trackPublished',
  'trackUnpublished',
  'trackSubscribed',
  'trackUnsubscribed',
  'trackMuted',
  'trackUnmuted',
  'connectionQualityChanged',
  // The browser can end the sharing of a screen by itself.
  'localTrackPublished',
  'localTrackUnpublished',
] as const;

const facingModes = { front: 'user', back: 'environment' } as const;

const lastMessageTimeout = 300;

export const openMediaRoom: OpenMediaRoom = (address, listener) => {
  let room: Room | null = null;
  let hasLeft = false;
  let isLineDead = false;
  /** The open microphone and camera, published or not. */
  const own = new Map<Source, LocalTrack>();

  let facing: CameraFacing = 'front';

  const view = (): RoomView => ({ ...viewOf(room, own, isLineDead), cameraFacing: facing });
  const tell = () => {
    if (!hasLeft) listener.onChange(view());
  };
  const stopAll = () => own.forEach((track) => track.stop());

  async function join(token: string): Promise<void> {
    const client = await loadMediaClient();
    const joined = new client.Room(roomOptions(client));
    joined.on('disconnected', () => {
      // The next room opens them again.
      if (room !== joined) return;
      stopAll();
      own.clear();
    });
    for (const change of changes) joined.on(change, tell);
    joined.on('trackSubscribed', playVoice);
    joined.on('transcriptionReceived', (segments) => {
      const text = segments.map((segment) => segment.text).join(' ');
      if (!hasLeft && text.trim()) listener.onCaption(text.trim());
    });
    joined.on('dataReceived', (data, sender, _kind, topic = '') => {
      if (hasLeft || !sender) return;
      listener.onMessage(topic, new TextDecoder().decode(data), personOf(sender));
    });
    const joining = joined.connect(address, token);
    await withDeadline(joining, maxJoinTime, 'The call cannot be reached.').catch((error) => {
      void joined.disconnect();
      throw error;
    });
    leaveWhenCutOff(joined);
    if (hasLeft) return joined.disconnect();
    room = joined;
    const stopWatching = watchLine(
      () => voicesIn(joined, own),
      (isDead) => {
        isLineDead = isDead;
        tell();
      },
    );
    joined.on('disconnected', () => {
      stopWatching();
      isLineDead = false;
    });
    // In the devices' queues, as the client forgets to tell the others of a change meanwhile.
    const publishing = [...own].map(([source, track]) =>
      enqueue(source, () => publish(joined, source, track)),
    );
    await Promise.all(publishing);
    tell();
  }

  const publish = (to: Room, source: Source, track: LocalTrack) =>
    to.localParticipant.publishTrack(track, { source: source as Track.Source });

  async function open(source: Source, isOn: boolean): Promise<void> {
    const client = await loadMediaClient();
    const track = await (source === 'camera'
      ? client.createLocalVideoTrack({ facingMode: facingModes[facing] })
      : client.createLocalAudioTrack());
    if (!isOn) await track.mute();
    own.set(source, track);
    tell();
    // A lost room would never answer. The next one takes the track when it is joined.
    if (room && !isState(room, 'disconnected') && !hasLeft) await publish(room, source, track);
  }

  const enqueue = keyedQueue();

  /** In order, as a device can't be turned off while it is being turned on. */
  const set = (source: Source, isOn: boolean) => enqueue(source, () => change(source, isOn));

  async function change(source: Source, isOn: boolean): Promise<void> {
    const track = own.get(source);
    if (track) await (isOn ? track.unmute() : track.mute());
    // A muted microphone is open, so that it can be heard as soon as it is turned on.
    else if (isOn || source === 'microphone') await open(source, isOn);
    // The person may have hung up while the device was opening.
    if (hasLeft) stopAll();
    tell();
  }

  async function turnCamera(): Promise<void> {
    const camera = own.get('camera') as LocalVideoTrack | undefined;
    if (!camera || camera.isMuted) throw new Error('The camera is off.');
    const wanted = facing === 'front' ? 'back' : 'front';
    await camera.restartTrack({ facingMode: facingModes[wanted] });
    facing = wanted;
    if (hasLeft) stopAll();
    tell();
  }

  async function send(topic: string, text: string): Promise<void> {
    // A message during a reconnection would keep the client from ever sending one again.
    if (!isState(room, 'connected')) return;
    const data = new TextEncoder().encode(text);
    await room?.localParticipant.publishData(data, { reliable: true, topic });
  }

  return {
    view,
    join,
    setMicrophone: (isOn) => set('microphone', isOn),
    setCamera: (isOn) => set('camera', isOn),
    switchCamera: () => enqueue('camera', turnCamera),
    async setScreen(isOn) {
      await room?.localParticipant.setScreenShareEnabled(isOn);
    },
    send,
    async leave(lastMessage) {
      hasLeft = true;
      stopAll();
      if (lastMessage) {
        // Don't wait for a broken connection.
        const timeout = new Promise((resolve) => setTimeout(resolve, lastMessageTimeout));
        await Promise.race([send(lastMessage.topic, lastMessage.text).catch(() => {}), timeout]);
      }
      await room?.disconnect();
    },
  };
};

const isState = (room: Room | null, name: `${ConnectionState}`) => room?.state === name;

/** The open microphones, each with its part of the connection. */
const voicesIn = (room: Room, own: ReadonlyMap<Source, LocalTrack>) =>
  [
    own.get('microphone'),
    ...[...room.remoteParticipants.values()].map(
      (person) => person.getTrackPublication('microphone' as Track.Source)?.track,
    ),
  ].filter((track) => track !== undefined);

function viewOf(
  room: Room | null,
  own: ReadonlyMap<Source, LocalTrack>,
  isLineDead: boolean,
): Omit<RoomView, 'cameraFacing'> {
  const isLost = isState(room, 'disconnected');
  const isReconnecting =
    isLineDead || isState(room, 'signalReconnecting') || isState(room, 'reconnecting');
  const quality = `${room?.localParticipant.connectionQuality ?? 'unknown'}` as const;
  const camera = own.get('camera');
  const others = [...(room?.remoteParticipants.values() ?? [])];
  return {
    connection: isLost ? 'lost' : isReconnecting ? 'reconnecting' : 'connected',
    quality: isLost || isReconnecting ? 'lost' : quality === 'excellent' ? 'good' : quality,
    ownCamera: camera && !camera.isMuted ? (camera as unknown as VideoTrack) : null,
    isSharingScreen: room?.localParticipant.isScreenShareEnabled ?? false,
    others: others.map(personOf),
    isVideoAwaited: others.some((person) => {
      const publication = person.getTrackPublication('camera' as Track.Source);
      return publication && !publication.isMuted && !publication.videoTrack;
    }),
  };
}

function personOf(participant: Participant): RoomPerson {
  const find = (source: string) => participant.getTrackPublication(source as Track.Source);
  const picture = (source: string) => {
    const publication = find(source);
    const track = publication?.isMuted ? undefined : publication?.videoTrack;
    return (track ?? null) as VideoTrack | null;
  };
  const microphone = find('microphone');
  return {
    visit: participant.sid,
    identity: participant.identity,
    name: participant.name || participant.identity,
    microphone: microphone ? (microphone.isMuted ? 'muted' : 'on') : null,
    camera: picture('camera'),
    screen: picture('screen_share'),
  };
}
