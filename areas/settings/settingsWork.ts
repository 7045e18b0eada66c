import type { WorkItem } from '@/areas/account/work/workItem';
import { readScreenColour } from './screenColours';
import type { SectionId, SettingsPage } from './settingsPage';

/** What the work of the open Settings can depend on. */
export interface SettingsNow {
  page: SettingsPage;
  userId: string;
  token: string;
  isFocused: boolean;
  section: SectionId | 'menu';
  isConsoleEligible: boolean;
}

export type SettingsWork = WorkItem<SettingsNow>;

const screenColour: SettingsWork = {
  start({ page }, isCurrent) {
    void readScreenColour().then((colour) => {
      if (isCurrent()) page.store.setState({ colour });
    });
  },
};

/** What runs while Settings is open, whichever section shows. */
export const settingsWork: readonly SettingsWork[] = [screenColour];
