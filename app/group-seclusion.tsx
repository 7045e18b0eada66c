/*
 * Exports the group seclusion screen by way of lazyScreen and a dynamic import.
 */
import { lazyScreen } from '@/navigation/lazyScreen';

export default lazyScreen(
  async () => (await import('@/areas/groups/screens/GroupSeclusionScreen')).GroupSeclusionScreen,
);
