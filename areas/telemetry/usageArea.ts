export type UsageArea =
  'CF' | 'BM' | 'Messages' | 'Calls' | 'Settings' | 'Contacts' | 'Kelbo' | 'Home';

/** The area of a path that contains this part. The first match counts. */
const areas: [part: string, area: UsageArea][] = [
  ['cofra', 'CF'],
  ['/services', 'BM'],
  ['/chat', 'Messages'],
  ['/messages', 'Messages'],
  ['/comms', 'Messages'],
  ['/calls', 'Calls'],
  ['/settings', 'Settings'],
  ['/contacts', 'Contacts'],
  ['/kelbo', 'Kelbo'],
  ['/discover', 'Kelbo'],
  ['/my-work', 'Kelbo'],
];

export function classifyUsageArea(path: string): UsageArea {
  const lowerPath = path.toLowerCase();
  return areas.find(([part]) => lowerPath.includes(part))?.[1] ?? 'Home';
}
