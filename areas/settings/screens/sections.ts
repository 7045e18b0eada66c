import type { ComponentType } from 'react';

import type { SessionUser } from '@/store/appStore';
import type { IconName } from '@/ui/Icon';
import type { tints } from '@/ui/theme';
import type { SectionId } from '../settingsPage';
import { backupData } from './backup/BackupSection';
import { cofra } from './cofra/CofraSection';
import { commander } from './commander/CommanderSection';
import { currency } from './finance/FinanceSection';
import { general } from './general/GeneralSection';
import { profile } from './profile/ProfileSection';
import { technical } from './technical/TechnicalSection';

export interface Section {
  id: SectionId;
  title: string;
  note: string;
  icon: IconName;
  tint: keyof typeof tints;
  Content: ComponentType;
  /** Where "Back" leads if the section can't be drawn. */
  wayOut?: SectionId;
  /** For sections that scroll by themselves. */
  fills?: boolean;
  /** Without it, the section is for everyone. */
  isFor?: (user: SessionUser | null) => boolean;
}

/**
 * The sections of Settings, in the menu's order. What a section does while another one shows is in
 * `settingsWork`.
 */
export const sections: readonly Section[] = [
  profile,
  general,
  backupData,
  technical,
  cofra,
  currency,
  commander,
];
