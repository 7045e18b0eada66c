interface MeasuredTrack {
  getRTCStatsReport: () => Promise<RTCStatsReport | undefined>;
}

/** In ms. */
const interval = 1000;
/** Something arrives every second, also while nobody speaks. */
const longestSilence = 2500;

/** How many packets have come in over the connections of these tracks, as far as the device tells. */
async function countPackets(tracks: readonly MeasuredTrack[]): Promise<number> {
  const reports = await Promise.all(tracks.map((track) => track.getRTCStatsReport()));
  let count = 0;
  for (const report of reports) {
    report?.forEach(({ type, packetsReceived }) => {
      if (type === 'transport') count += Number(packetsReceived) || 0;
    });
  }
  return count;
}

/**
 * Tells when nothing arrives any more, and when it does again: the media client notices a dead line only after a
 * quarter of a minute. Returns the function that ends this.
 */
export function watchLine(
  tracks: () => readonly MeasuredTrack[],
  onChange: (isDead: boolean) => void,
): () => void {
  let heard = { packets: 0, at: Date.now() };
  let isDead = false;
  const timer = setInterval(async () => {
    const packets = await countPackets(tracks()).catch(() => 0);
    if (packets !== heard.packets) heard = { packets, at: Date.now() };
    const isSilent = packets > 0 && Date.now() - heard.at >= longestSilence;
    if (isSilent === isDead) return;
    isDead = isSilent;
    onChange(isDead);
  }, interval);
  return () => clearInterval(timer);
}
