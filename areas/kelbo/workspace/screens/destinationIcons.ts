/*
 * Maps each destination to its outline icon, and turns an outline name into its solid one by
 * cutting the suffix: 'home-outline' becomes 'home'.
 */
import type { IconName } from '@/ui/Icon';
import type { KelboDestination } from '../routes';

/**
 * Being a `Record` over `KelboDestination`, it stops type checking when a destination is added
 * without an icon.
 */
export const destinationIcons: Record<KelboDestination, IconName> = {
  Home: 'home-outline',
  Discover: 'search-outline',
  Opportunities: 'briefcase-outline',
  Networks: 'people-outline',
  Marketplace: 'storefront-outline',
  Alerts: 'notifications-outline',
  Settings: 'settings-outline',
  Relations: 'people-circle-outline',
  Enquiries: 'chatbubbles-outline',
  Bargains: 'swap-horizontal-outline',
  Agreements: 'document-text-outline',
  Work: 'construct-outline',
  Finance: 'wallet-outline',
  Records: 'folder-open-outline',
};

/** Of an open tab. */
export const filled = (icon: IconName) => icon.replace('-outline', '') as IconName;
