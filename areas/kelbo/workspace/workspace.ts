import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import type { KelboActingOptions, KelboCompanyContext } from '@/contract/kelbo/acting';
import type { KelboActingContext } from '@/contract/kelbo/paths';
import { actingContextOf, actingLabelOf, type Kelbo, loadKelboActingOptions } from './kelbo';
import { type KelboRoute, resolveKelboEntry } from './routes';

interface WorkspaceState {
  route: KelboRoute;
  /** In how many cases it is the person's own turn. */
  waiting: KelboActingOptions['waiting'];
  /** Null until they have been asked for. */
  companies: readonly KelboCompanyContext[] | null;
  /** Chosen here, in place of the business chosen on the landing. */
  selected: KelboCompanyContext | null;
  isPickerOpen: boolean;
  isLoading: boolean;
  problem: string;
  reloads: number;
}

/** For whom somebody acts, and what that allows. */
export interface ActingIdentity {
  /** Undefined where no capacity can be chosen. */
  acting: KelboActingContext | undefined;
  label: string;
  /** The permissions of a representative. */
  actions: readonly string[];
  /** "" unless they act for one. */
  companyId: string;
  /** Whether the company's permissions are followed here. */
  isCompanyChecked: boolean;
  /** Why the company's records can't be shown, or that this is being checked. */
  notice: string;
  isBlocked: boolean;
  reloads: number;
}

/**
 * An open area of the feature. Who entered through Clients & Relations can change the company for which
 * they act.
 */
export function openWorkspace(kelbo: Kelbo, entry: string) {
  const given = kelbo.store.getState();
  const acting = actingContextOf(given);
  const route = resolveKelboEntry(entry);
  const hasCompanies = route.area === 'cr' && acting !== undefined;
  const begin = latestOnly();
  const store = createStore<WorkspaceState>(() => ({
    route,
    waiting: null,
    companies: null,
    selected: null,
    isPickerOpen: false,
    isLoading: false,
    problem: '',
    reloads: 0,
  }));

  async function loadCompanies(thenReload = false): Promise<void> {
    const isCurrent = begin();
    store.setState({ isLoading: true, problem: '' });
    try {
      const { companyContexts: companies, waiting } = await loadKelboActingOptions();
      if (isCurrent()) store.setState({ companies, waiting });
    } catch (error) {
      console.warn('[Kelbo] company options', error);
      if (isCurrent()) {
        const problem = 'Could not load company permissions. Try again.';
        store.setState({ companies: [], problem });
      }
    }
    if (!isCurrent()) return;
    const { reloads } = store.getState();
    store.setState({ isLoading: false, reloads: thenReload ? reloads + 1 : reloads });
  }

  function identityIn({ companies, selected, problem, reloads }: WorkspaceState): ActingIdentity {
    const effective: KelboActingContext | undefined = selected
      ? { capacity: 'business-representative', actingBusinessId: selected.id }
      : acting;
    const companyId =
      (effective?.capacity === 'business-representative' && effective.actingBusinessId) || '';
    const company = companies?.find(({ id }) => id === companyId);
    const label = company?.name ?? selected?.name ?? actingLabelOf(given);
    const common = { acting: effective, label, companyId, reloads };
    if (!hasCompanies || !companyId) {
      const actions = given.business?.actions ?? [];
      return { ...common, actions, isCompanyChecked: false, notice: '', isBlocked: false };
    }
    const actions = company?.actions ?? [];
    const notice = problem || companyNotice(companies !== null, company);
    return { ...common, actions, isCompanyChecked: true, notice, isBlocked: !actions.length };
  }

  return {
    kelbo,
    store,
    identityIn,
    loadCompanies,
    /** Whether the company can be changed here. */
    canSwitchIn: ({ route: { area } }: WorkspaceState) => hasCompanies && area === 'cr',
    openPicker(): void {
      store.setState({ isPickerOpen: true });
      void loadCompanies();
    },
    closePicker: () => store.setState({ isPickerOpen: false }),
    select: (selected: KelboCompanyContext) =>
      store.setState(({ reloads }) => ({ selected, isPickerOpen: false, reloads: reloads + 1 })),
    /** Begins. Returns what ends it. */
    open(): () => void {
      if (hasCompanies && acting?.capacity === 'business-representative') void loadCompanies();
      return () => void begin();
    },
  };
}

export type Workspace = ReturnType<typeof openWorkspace>;

function companyNotice(isKnown: boolean, company: KelboCompanyContext | undefined): string {
  if (!isKnown) return 'Checking company permissions…';
  if (!company) return 'You no longer have access to this company. Choose another company.';
  if (company.isSuspended) {
    return `${company.name} is suspended. Until that has ended, nobody can act for it.`;
  }
  return company.actions.length ? '' : 'This company currently has no C&R permissions.';
}
