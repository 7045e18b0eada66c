import { backupData } from './backup/BackupSection';
import { cofra } from './cofra/CofraSection';
import { commander } from './commander/CommanderSection';
import { currency } from './finance/FinanceSection';
import { general } from './general/GeneralSection';
import { profile } from './profile/ProfileSection';
import type { Section } from './sections.types';
import { technical } from './technical/TechnicalSection';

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
