import type { WorkItem } from '@/areas/account/work/workItem';

/** What the console needs of the screen that it is a part of. */
export interface ConsolePage {
  /** Shows a text for a moment, above the console. */
  showMsg: (message: string, kind?: 'info' | 'error') => void;
}

interface ConsoleNow {
  page: ConsolePage;
  userId: string;
  isConsoleEligible: boolean;
  isSuperAdmin: boolean;
  isConsoleShown: boolean;
}

/** Something that runs for the console, which is a part of a screen. */
export type ConsoleWork = WorkItem<ConsoleNow>;
