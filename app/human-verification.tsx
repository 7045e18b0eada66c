/*
 * Exports the human verification screen by way of lazyScreen and a dynamic import.
 */
import { lazyScreen } from '@/navigation/lazyScreen';

export default lazyScreen(
  async () =>
    (await import('@/areas/verification/screens/HumanVerificationScreen')).HumanVerificationScreen,
);
