/** Colours that a person can give a chat: own messages are drawn on `outgoing`. */
const themes = {
  'orvanta-default': { label: 'Orvanta', accent: '#64FFDA', outgoing: '#163C42' },
  'soft-blue': { label: 'Soft Blue', accent: '#69A9E8', outgoing: '#173653' },
  'sage-green': { label: 'Sage Green', accent: '#8DB99A', outgoing: '#294536' },
  mauve: { label: 'Mauve', accent: '#B783B7', outgoing: '#49304C' },
  graphite: { label: 'Graphite', accent: '#AAB4C0', outgoing: '#28333F' },
  'slate-blue': { label: 'Slate Blue', accent: '#8399B7', outgoing: '#29384D' },
  'dusty-teal': { label: 'Dusty Teal', accent: '#70A9A7', outgoing: '#234143' },
  sandstone: { label: 'Sandstone', accent: '#C0A27C', outgoing: '#493B2D' },
  olive: { label: 'Olive', accent: '#98A46B', outgoing: '#3A402B' },
  'muted-burgundy': { label: 'Muted Burgundy', accent: '#B66F7C', outgoing: '#4A2C34' },
} as const;

interface ChatAccentTheme {
  label: string;
  accent: string;
  outgoing: string;
}

/**
 * Taken from the keys of the table, so that adding or removing a theme there changes this type as
 * well.
 */
export type ChatAccentId = keyof typeof themes;

/** In the order in which they are offered. */
export const chatAccentThemes: Readonly<Record<ChatAccentId, ChatAccentTheme>> = themes;

/**
 * Typed as an id: if its entry is renamed in the table, this line no longer compiles.
 */
export const defaultChatAccent: ChatAccentId = 'orvanta-default';

/**
 * Looks at the table's own keys, so 'mauve' passes while an inherited name such as 'toString'
 * doesn't. Values that aren't strings are turned down first.
 */
export const isChatAccentId = (id: unknown): id is ChatAccentId =>
  typeof id === 'string' && Object.hasOwn(themes, id);
