import type { Href } from 'expo-router';

/** Both show the conversations and their chats. */
const chatRoutes = ['/(tabs)/comms', '/(tabs)/messages'] as const;

type ChatsRoute = (typeof chatRoutes)[number] & Href;

let onScreen: ChatsRoute | undefined;

/** The app's frame tells each new path. */
export function noteChatsRoute(path: string): void {
  onScreen = chatRoutes.find((route) => route === path);
}

/**
 * Where to go after leaving a request for a chat in the inbox. Visible conversations handle it at
 * once, so that the other route would find nothing to open.
 */
export const chatsRoute = (usual: ChatsRoute): ChatsRoute => onScreen ?? usual;
