import { createStore } from 'zustand/vanilla';

import type { KelboActingBusiness, KelboActingOptions } from '@/contract/kelbo/acting';
import { actingCapacity } from '@/contract/kelbo/acting';
import type { KelboActingContext } from '@/contract/kelbo/paths';
import { KELBO_ACTING_CAPACITY_ENABLED, kelboRequest } from '../service/kelboService';
import { openPreferences } from './preferences';
import type { RegistrationLeaveSlot } from './registrationGuard';
import type { KelboArea } from './routes';

export type KelboCapacityChoice = 'Personal' | 'Professional' | 'Representative';

export interface KelboState {
  /** Null while the person chooses one. */
  area: KelboArea | null;
  choice: KelboCapacityChoice;
  /** For which the person acts as a representative. */
  business: KelboActingBusiness | null;
  /** What the person may act as. Null until it has been asked for. */
  options: KelboActingOptions | null;
  isChecking: boolean;
  capacityProblem: string;
}

/** Loads what the person may act as. */
export const loadKelboActingOptions = () => kelboRequest(actingCapacity, {});

/** What outlives the areas of the feature, for one person. */
export function openKelbo(userId: string) {
  const store = createStore<KelboState>(() => ({
    area: null,
    choice: 'Personal',
    business: null,
    options: null,
    isChecking: false,
    capacityProblem: '',
  }));
  const registrationLeave: RegistrationLeaveSlot = { leave: null };
  return { userId, store, registrationLeave, preferences: openPreferences(userId) };
}

export type Kelbo = ReturnType<typeof openKelbo>;

/** The choice stays as it is, even if it is no longer offered: the server decides. */
export async function checkActingOptions({ store }: Kelbo): Promise<void> {
  if (store.getState().isChecking || !KELBO_ACTING_CAPACITY_ENABLED) return;
  store.setState({ isChecking: true, options: null, capacityProblem: '' });
  try {
    store.setState({ options: await loadKelboActingOptions() });
  } catch (error) {
    console.warn('[Kelbo] acting options', error);
    store.setState({ capacityProblem: 'Could not check acting permissions. Try again.' });
  } finally {
    store.setState({ isChecking: false });
  }
}

/** Undefined where no capacity can be chosen. */
export function actingContextOf({
  choice,
  business,
}: Pick<KelboState, 'choice' | 'business'>): KelboActingContext | undefined {
  if (!KELBO_ACTING_CAPACITY_ENABLED) return undefined;
  if (choice === 'Representative' && business) {
    return { capacity: 'business-representative', actingBusinessId: business.id };
  }
  return { capacity: choice === 'Professional' ? 'professional' : 'personal' };
}

export const actingLabelOf = ({ choice, business }: Pick<KelboState, 'choice' | 'business'>) =>
  business?.name ?? choice;
