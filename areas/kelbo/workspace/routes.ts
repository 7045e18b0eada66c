/**
 * Defines the destinations of both areas and works out routes and tab bars from them. The route
 * types are derived from this table, so a name added here becomes valid everywhere at once. Plain
 * strings from outside become routes only through the lookups below, which give null or a home for
 * unknown names.
 */
const KELBO_DESTINATIONS = {
  bn: ['Home', 'Discover', 'Opportunities', 'Networks', 'Marketplace', 'Alerts', 'Settings'],
  cr: [
    'Home',
    'Relations',
    'Enquiries',
    'Bargains',
    'Agreements',
    'Work',
    'Finance',
    'Records',
    'Settings',
  ],
} as const;

/** Business & Networks, or Clients & Relations. */
export type KelboArea = keyof typeof KELBO_DESTINATIONS;
export type KelboDestination = (typeof KELBO_DESTINATIONS)[KelboArea][number];

export interface KelboRoute {
  area: KelboArea;
  destination: KelboDestination;
}

/** What a narrow tab bar shows first. */
const quickTabs: Record<KelboArea, KelboDestination[]> = {
  bn: ['Home', 'Discover', 'Opportunities', 'Networks'],
  cr: ['Home', 'Relations', 'Enquiries', 'Work'],
};

const getKelboHome = (area: KelboArea): KelboRoute => ({ area, destination: 'Home' });

/** Null if the area doesn't have the destination. */
export function findKelboRoute(area: KelboArea, destination: string): KelboRoute | null {
  const destinations: readonly KelboDestination[] = KELBO_DESTINATIONS[area];
  const found = destinations.find((name) => name === destination);
  return found ? { area, destination: found } : null;
}

const entries: Record<string, KelboRoute> = {
  'cr-home': getKelboHome('cr'),
  opportunities: { area: 'bn', destination: 'Opportunities' },
  engagements: { area: 'cr', destination: 'Work' },
  business: { area: 'bn', destination: 'Settings' },
};

/**
 * Without the check for own keys, an entry such as "toString" would find an inherited function
 * instead of a route.
 */
export const resolveKelboEntry = (entry: string): KelboRoute =>
  (Object.hasOwn(entries, entry) && entries[entry]) || getKelboHome('bn');

export const getKelboParentRoute = ({ area, destination }: KelboRoute): KelboRoute | null =>
  destination === 'Home' ? null : getKelboHome(area);

interface KelboTabLayout {
  quick: readonly KelboDestination[];
  /** Behind the tab "More". */
  more: readonly KelboDestination[];
}

export function getKelboTabLayout(
  area: KelboArea,
  width: number,
  fontScale: number,
): KelboTabLayout {
  const destinations: readonly KelboDestination[] = KELBO_DESTINATIONS[area];
  const room = width / Math.max(1, fontScale);
  // Seven destinations need 90 * 7 + 16 = 646 points, nine need 826. At 360 points and font scale
  // 1.2 the room is 300, so three quick tabs remain and the other four go to `more`.
  if (room >= 90 * destinations.length + 16) return { quick: destinations, more: [] };
  const quick = quickTabs[area].slice(0, room < 340 ? 3 : 4);
  return { quick, more: destinations.filter((name) => !quick.includes(name)) };
}
