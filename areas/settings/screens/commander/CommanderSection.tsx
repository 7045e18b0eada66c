/*
 * Registers the console as a settings section gated by isConsoleEligible, and passes the settings
 * page to it as the value of Console.
 */
import { isConsoleEligible } from '@/areas/console/consoleAccess';
import { Console } from '@/areas/console/screens/useConsole';
import { lazyPart } from '@/navigation/lazyScreen';
import type { Section } from '../sections.types';
import { useSettings } from '../shell/useSettings';

export const commander: Section = {
  id: 'admin',
  title: 'Commander',
  note: 'Security and privileged controls',
  icon: 'shield-outline',
  tint: 'mauve',
  isFor: isConsoleEligible,
  Content: CommanderSection,
};

/**
 * The import stands inside the function, so loading this module does not load the console screen.
 */
const ConsoleScreen = lazyPart(
  async () => (await import('@/areas/console/screens/ConsoleScreen')).ConsoleScreen,
);

function CommanderSection() {
  return (
    <Console value={useSettings()}>
      <ConsoleScreen />
    </Console>
  );
}
