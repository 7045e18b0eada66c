/*
 * Connects the engines of a unit test through sets in memory, without a server or real media. A
 * token names the room and the person; joining adds a visitor to that room's set. Changes to a
 * person then give everyone in the set a fresh view through onChange, while messages go straight
 * to the others' onMessage.
 */
import type {
  ConnectionQuality,
  OpenMediaRoom,
  RoomPerson,
  RoomView,
  VideoTrack,
} from './mediaRoom.types';

interface Visitor {
  me: RoomPerson;
  /** Reports a change in the room. */
  tell: () => void;
  hear: (topic: string, text: string, sender: RoomPerson) => void;
  lose: () => void;
}

/** The content of a token for these rooms. */
interface Pass {
  room: string;
  identity: string;
}

export const memoryRoomToken = (pass: Pass): string => JSON.stringify(pass);

export const loadMediaClient = async (): Promise<void> => {};

/**
 * A room stays here when its last visitor leaves, and the next join of that name uses it again.
 */
const rooms = new Map<string, Set<Visitor>>();
const picture: VideoTrack = { kind: 'video' };
/**
 * Counts joins across all rooms, so someone who joins as "1" and comes back later gets a new
 * visit, such as "2".
 */
let visits = 0;

/** For unit tests: connects the engines that join the same room. */
export const openMediaRoom: OpenMediaRoom = (_address, { onChange, onMessage }) => {
  let room: Set<Visitor> | null = null;
  let connection: RoomView['connection'] = 'connected';
  const visitor: Visitor = {
    me: { visit: '', identity: '', name: '', microphone: null, camera: null, screen: null },
    tell: () => onChange(view()),
    hear: onMessage,
    lose() {
      connection = 'lost';
      visitor.me = { ...visitor.me, microphone: null, camera: null };
      leaveRoom();
      // leaveRoom tells only those who remain, so the visitor hears of its own loss here.
      visitor.tell();
    },
  };

  let facing: RoomView['cameraFacing'] = 'front';

  const view = (): RoomView => ({
    connection,
    quality: (connection as ConnectionQuality) === 'lost' ? 'lost' : 'good',
    ownCamera: visitor.me.camera,
    cameraFacing: facing,
    isSharingScreen: visitor.me.screen !== null,
    isVideoAwaited: false,
    others: [...(room ?? [])].map(({ me }) => me).filter((person) => person !== visitor.me),
  });

  function tellAll(): void {
    // Outside a room, only the visitor itself is told. The copy keeps the loop steady if a handler
    // joins or leaves meanwhile.
    for (const one of [...(room ?? [visitor])]) one.tell();
  }
  function leaveRoom(): void {
    const left = room;
    // Cleared before the others are told. A second call finds no room and does nothing.
    room = null;
    left?.delete(visitor);
    for (const one of [...(left ?? [])]) one.tell();
  }
  async function change(patch: Partial<RoomPerson>): Promise<void> {
    // Replaces the object instead of changing it, so views handed out earlier keep their old
    // state.
    visitor.me = { ...visitor.me, ...patch };
    tellAll();
  }
  async function send(topic: string, text: string): Promise<void> {
    for (const one of [...(room ?? [])]) if (one !== visitor) one.hear(topic, text, visitor.me);
  }

  return {
    view,
    async join(token) {
      const { room: name, identity } = JSON.parse(token) as Pass;
      room = rooms.get(name) ?? new Set();
      rooms.set(name, room);
      connection = 'connected';
      visitor.me = { ...visitor.me, visit: `${(visits += 1)}`, identity, name: identity };
      room.add(visitor);
      tellAll();
    },
    setMicrophone: (isOn) => change({ microphone: isOn ? 'on' : 'muted' }),
    setCamera: (isOn) => change({ camera: isOn ? picture : null }),
    async switchCamera() {
      facing = facing === 'front' ? 'back' : 'front';
      visitor.tell();
    },
    setScreen: (isOn) => change({ screen: isOn ? picture : null }),
    send,
    async leave(lastMessage) {
      // Goes out first, because send reaches nobody once the room is left.
      if (lastMessage) await send(lastMessage.topic, lastMessage.text);
      leaveRoom();
    },
  };
};

/** The people in a room. */
export const peopleIn = (name: string): RoomPerson[] =>
  [...(rooms.get(name) ?? [])].map(({ me }) => me);

/** Simulates a lost network: the person drops out of the room. */
export function loseConnection(name: string, identity: string): void {
  // Copied, since lose removes the visitor from this very set.
  for (const visitor of [...(rooms.get(name) ?? [])]) {
    if (visitor.me.identity === identity) visitor.lose();
  }
}
