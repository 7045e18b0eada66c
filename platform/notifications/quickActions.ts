/** What people can do with a chat right in its notice, without the app. */
export const quickActions = [
  { operation: 'chat_reply', label: 'Reply' },
  { operation: 'chat_acknowledge', label: 'Mark as read' },
  { operation: 'chat_mute', label: 'Mute' },
] as const;

export type QuickAction = (typeof quickActions)[number]['operation'];
