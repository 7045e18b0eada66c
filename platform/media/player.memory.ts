/*
 * Plays nothing, but lets unit tests open players and drive their status. Each opened player joins
 * `players`, where a test can call its `report` to send a status to the code that opened it.
 */
import type { MediaPlayer, OpenPlayer, PlayerStatus } from './player.types';

interface TestPlayer extends MediaPlayer {
  address: string;
  isPlaying: boolean;
  isOpen: boolean;
  report: (status: Partial<PlayerStatus>) => void;
}

/** What a unit test has opened, the newest last. */
export const players: TestPlayer[] = [];

/** Addresses that can't be played. */
export const brokenAddresses = new Set<string>();

export const openPlayer: OpenPlayer = async (address, onStatus) => {
  // The promise rejects, and no player is added to the list.
  if (brokenAddresses.has(address)) throw new Error('The file can’t be played.');
  let position = 0;
  const player: TestPlayer = {
    address,
    isPlaying: false,
    isOpen: true,
    report(status) {
      // The position is kept for later reports: after `seek(4000)`, `pause()` reports 4000 again.
      position = status.position ?? position;
      onStatus({
        isPlaying: player.isPlaying,
        isBuffering: false,
        position,
        duration: 10_000,
        hasEnded: false,
        ...status,
      });
    },
    async play() {
      player.isPlaying = true;
      player.report({});
    },
    pause() {
      player.isPlaying = false;
      player.report({});
    },
    seek: (target) => player.report({ position: target }),
    setRate() {},
    setMuted() {},
    setRepeating() {},
    // Sends no report.
    close() {
      player.isOpen = false;
      player.isPlaying = false;
    },
  };
  players.push(player);
  return player;
};
