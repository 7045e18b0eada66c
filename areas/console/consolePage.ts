import type { WorkItem } from '@/areas/account/work/workItem';

/** What the console needs of the screen that it is a part of. */
export interface ConsolePage {
  /** Shows a text for a moment, above the console. */
  showMsg: (message: string) => void;
}

interface ConsoleNow {
  page: ConsolePage;
  userId: string;
  isConsoleEligible: boolean;
  isSuperAdmin: boolean;
}

/** Something that runs while the screen exists, whether or not it shows the console. */
export type ConsoleWork = WorkItem<ConsoleNow>;
