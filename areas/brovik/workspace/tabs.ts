/** The tailor's side, or the client's. Null until the person has chosen. */
export type BrovikWorkspaceMode = 'business' | 'individual' | null;

export type BrovikTabKey =
  | 'dashboard'
  | 'clients'
  | 'businessOrders'
  | 'funds'
  | 'sublet'
  | 'invoices'
  | 'catalog'
  | 'marketplace'
  | 'reports'
  | 'profile'
  | 'notifications'
  | 'production'
  | 'measurements'
  | 'findTailor'
  | 'requests'
  | 'myOrders'
  | 'clientInvoices'
  | 'tamsel2m';

interface BrovikTab {
  key: BrovikTabKey;
  label: string;
  /** The name of an icon that also exists as an outline. */
  icon: string;
}

const tab = (key: BrovikTabKey, label: string, icon: string): BrovikTab => ({ key, label, icon });

const businessTabs = [
  tab('dashboard', 'Home', 'grid'),
  tab('clients', 'C/C', 'people'),
  tab('businessOrders', 'Orders', 'cube'),
  tab('funds', 'Funds', 'wallet'),
  tab('sublet', 'Sublet', 'git-network'),
  tab('invoices', 'Invoices', 'receipt'),
  tab('catalog', 'Catalog', 'images'),
  tab('marketplace', 'Market', 'storefront'),
  tab('reports', 'BI/Report', 'bar-chart'),
  tab('profile', 'Settings', 'settings'),
];

const individualTabs = [
  tab('dashboard', 'Home', 'grid'),
  tab('measurements', 'Measurement', 'resize'),
  tab('findTailor', 'Find Tailor', 'search'),
  tab('requests', 'Request', 'clipboard'),
  tab('myOrders', 'My Orders', 'cube'),
  tab('clientInvoices', 'IC', 'receipt'),
  tab('marketplace', 'Market', 'storefront'),
];

/** In place of the others while a business looks at its invoices. */
export const invoiceTabs = [
  tab('dashboard', 'Home', 'home'),
  tab('businessOrders', 'Orders', 'bag'),
  tab('invoices', 'Invoices', 'receipt'),
  tab('clients', 'Clients', 'people'),
  tab('profile', 'More', 'menu'),
];

/** Reached from the bell, the dashboard and the settings only. */
const hiddenTabs: Record<'business' | 'individual', readonly BrovikTabKey[]> = {
  business: ['notifications', 'production', 'measurements'],
  individual: ['tamsel2m'],
};

export const tabsOf = (mode: BrovikWorkspaceMode): readonly BrovikTab[] =>
  mode === 'business' ? businessTabs : individualTabs;

/** The tab that shows: Home for those that only the other side has. */
export function shownTabOf(mode: BrovikWorkspaceMode, tabKey: BrovikTabKey): BrovikTabKey {
  const isKnown =
    tabsOf(mode).some(({ key }) => key === tabKey) ||
    (mode !== null && hiddenTabs[mode].includes(tabKey));
  return isKnown ? tabKey : 'dashboard';
}
