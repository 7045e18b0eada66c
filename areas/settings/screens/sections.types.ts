import type { ComponentType } from 'react';

import type { SessionUser } from '@/store/appStore';
import type { IconName } from '@/ui/Icon';
import type { tints } from '@/ui/theme';
import type { SectionId } from '../settingsPage';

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
