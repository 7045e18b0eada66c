import { createStore } from 'zustand/vanilla';

import type { KelboActingBusiness, KelboActingOptions } from '@/contract/kelbo/acting';
import { actingCapacity } from '@/contract/kelbo/acting';
import type { KelboActingContext } from '@/contract/kelbo/paths';
import type { DealSide } from '@/contract/kelbo/terms';
import { createTasks } from '@/store/tasks';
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
  /** What a notification has led here for, until it is open. */
  notified: NotifiedCase | null;
  /** Rises with each of them: the area opens anew, for the capacity that it needs. */
  visits: number;
}

/** What somebody was told of. */
export interface NotifiedCase {
  /** Such as "offer". */
  event: string;
  caseId: string;
  side: DealSide;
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
    notified: null,
    visits: 0,
  }));
  const registrationLeave: RegistrationLeaveSlot = { leave: null };
  return {
    userId,
    store,
    /** Asking for `options`. */
    tasks: createTasks(),
    registrationLeave,
    preferences: openPreferences(userId),
  };
}

export type Kelbo = ReturnType<typeof openKelbo>;

/** The choice stays as it is, even if it is no longer offered: the server decides. */
export async function checkActingOptions({ store, tasks }: Kelbo): Promise<void> {
  if (!KELBO_ACTING_CAPACITY_ENABLED) return;
  const failure = 'Could not check acting permissions. Try again.';
  await tasks.run({ failure }, async () => {
    store.setState({ options: null });
    store.setState({ options: await loadKelboActingOptions() });
  });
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
