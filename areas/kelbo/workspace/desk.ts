import { createStore, type StoreApi } from 'zustand/vanilla';

import { latestOnly, persistent, repeatable } from '@/base/async';
import { failureOf, mayPass } from '@/base/failure';
import type { KelboPermission } from '@/contract/kelbo/acting';
import type { KelboBusiness } from '@/contract/kelbo/businesses';
import type { KelboEnquiry } from '@/contract/kelbo/enquiries';
import type { DealSide } from '@/contract/kelbo/terms';
import type { KelboWork } from '@/contract/kelbo/work';
import { onReturnToForeground } from '@/platform/app/appState';
import { watchRows } from '@/server/watchRows';
import { pageState } from '@/store/pageState';
import { createTasks, type IsCurrent } from '@/store/tasks';
import { KelboCapacityDenied } from '../service/kelboService';
import { runAfterRegistrationSave } from './registrationGuard';
import { findKelboRoute, getKelboParentRoute, type KelboArea, type KelboRoute } from './routes';
import {
  emptyLists,
  noCapacityLists,
  type SectionName,
  sectionNames,
  sections,
  type WorkspaceLists,
} from './sections';
import type { ActingIdentity, Workspace } from './workspace';

export interface DealSelection {
  caseId: string;
  side: DealSide;
}

/** What is open above, or within, a destination. */
export type WorkspaceSelection =
  | { kind: 'profile'; data: KelboBusiness }
  | { kind: 'enquire'; data: KelboBusiness }
  | {
      kind: 'enquiry-thread';
      data: KelboEnquiry;
      perspective: 'sent' | 'received';
      showsQuotation?: boolean;
    }
  /**
   * `isUpdating` leads straight to what new rules ask of its registration, `correcting` into the
   * registration with this id, which the office has sent back.
   */
  | { kind: 'own-business'; data: { id: string }; isUpdating?: boolean; correcting?: string }
  | { kind: 'record'; data: KelboWork }
  | { kind: 'bargain'; data: DealSelection }
  | { kind: 'agreement'; data: DealSelection };

export interface DeskState extends WorkspaceLists {
  isLoading: boolean;
  /** What the last load lacks. */
  failures: readonly SectionName[];
  /** One line above the content, until the person takes it away or goes on. */
  notice: string;
  selection: WorkspaceSelection | null;
  isMoreOpen: boolean;
  /** Of the settings of Business & Networks; "" is their menu. */
  settingsPage: string;
  /** Why the server lets the person read nothing in this capacity: the page waits for them. "" if it does. */
  refusal: string;
  /** Another object after each navigation, and after a capacity was refused. See `visitState`. */
  visit: object;
}

const failure = 'The service could not complete the request.';
const noAccess = 'In this capacity you have no access to this page.';

const nothingOpen = { selection: null, isMoreOpen: false, settingsPage: '', refusal: '' };

/**
 * What somebody works at in one capacity. With another capacity or other permissions there is another
 * desk, so that nothing stays of what was shown before.
 */
export function openDesk(workspace: Workspace, identity: ActingIdentity) {
  const { acting, actions, isBlocked } = identity;
  const store = createStore<DeskState>(() => ({
    ...emptyLists,
    isLoading: true,
    failures: [],
    notice: '',
    ...nothingOpen,
    settingsPage: workspace.store.getState().route.destination === 'Settings' ? 'business' : '',
    visit: {},
  }));
  const tasks = createTasks();
  const beginLoad = latestOnly();
  const tell = (notice: string) => store.setState({ notice });

  /** A single record can be refused, too: only the lists tell whether the capacity is lost. */
  const dropAll = (refusal: string) =>
    store.setState({ ...noCapacityLists, ...nothingOpen, refusal, visit: {} });

  /** Whether the open area reads a section. The directory is there also for those whom the company refuses. */
  const isWanted = (name: SectionName) =>
    sections[name].areas.includes(workspace.store.getState().route.area) &&
    (!isBlocked || isOpenToAll(name));

  /** Loads the area again. Never fails: what is missing is in `failures`. */
  async function load(): Promise<void> {
    const isCurrent = beginLoad();
    const { area } = workspace.store.getState().route;
    store.setState({ isLoading: true, failures: [], notice: '' });
    const failures: SectionName[] = [];
    let refusal = '';
    let mayHelp = false;
    const loadSection = async (name: SectionName) => {
      const { list, load: loadList } = sections[name];
      try {
        const loaded = await loadList(acting);
        if (isCurrent()) store.setState(loaded);
      } catch (error) {
        console.warn(`[Kelbo] ${name}`, error);
        failures.push(name);
        if (error instanceof KelboCapacityDenied) refusal = error.message || noAccess;
        mayHelp ||= mayPass(error);
        if (acting && isCurrent()) store.setState({ [list]: [] });
      }
    };
    await Promise.all(sectionNames.filter(isWanted).map(loadSection));
    if (!isCurrent()) return;
    // Business & Networks is open to everybody, whatever they act as.
    if (refusal && area === 'cr') dropAll(refusal);
    store.setState({ failures, isLoading: false });
    if (mayHelp) void missing.run();
  }

  /** Shows what others have done since. What can't be loaded stays as it was. */
  async function follow(): Promise<void> {
    if (store.getState().isLoading) return;
    const isCurrent = beginLoad();
    let isRefused = false;
    const unread: SectionName[] = [];
    const loadQuietly = (name: SectionName) =>
      sections[name].load(acting).catch((error) => {
        isRefused ||= error instanceof KelboCapacityDenied;
        unread.push(name);
        return {};
      });
    const lists = await Promise.all(sectionNames.filter(isWanted).map(loadQuietly));
    if (!isCurrent()) return;
    if (isRefused) return load();
    store.setState(({ failures, refusal }) => ({
      ...Object.assign({}, ...lists),
      // Such as that of a suspended business, which has ended.
      refusal: unread.length ? refusal : '',
      failures: failures.filter((name) => unread.includes(name)),
    }));
  }

  /** Tries again by itself, until nothing is missing. */
  const missing = persistent(async () => {
    await follow();
    const { failures } = store.getState();
    if (failures.length) throw new Error(`Still missing: ${failures.join(', ')}`);
  }, '[Kelbo] lists');

  const followers = new Set<() => unknown>([follow]);
  const tellFollowers = repeatable(async () => {
    await Promise.all([...followers].map((read) => read()));
  });

  /** Takes away all that was shown in a capacity which the server has refused. */
  async function loseAccess(message = ''): Promise<void> {
    dropAll('');
    await load();
    tell(message || failure);
  }

  return {
    ...identity,
    workspace,
    store,
    isWanted,
    /** Says whether `run` is busy. */
    tasks,
    load,
    follow,
    loseAccess,
    tell,

    /** Runs the task whenever others may have changed something. Returns what ends it. */
    onNews(task: () => unknown): () => void {
      followers.add(task);
      return () => void followers.delete(task);
    },

    /** Whether the business lets its representative do this. */
    may: (permission: KelboPermission): boolean =>
      acting?.capacity !== 'business-representative' || actions.includes(permission),

    /**
     * Runs what somebody has started with a button, one at a time; then loads the lists again, and says
     * that it has worked or why not.
     */
    async run(task: (isCurrent: IsCurrent) => Promise<unknown>, success: string): Promise<boolean> {
      const isDone = await tasks.run({ failure, onFailure: tell }, async (isCurrent) => {
        tell('');
        try {
          await task(isCurrent);
        } catch (error) {
          if (error instanceof KelboCapacityDenied && isCurrent()) await loseAccess(error.message);
          throw error;
        }
        if (isCurrent()) await load();
      });
      if (isDone) tell(success);
      return isDone;
    },

    /**
     * For what a panel reads itself. Shows the failure, and takes everything away if the capacity was
     * refused.
     */
    async showFailure(error: unknown): Promise<void> {
      const { message } = failureOf(error, failure);
      if (error instanceof KelboCapacityDenied) await loseAccess(message);
      else tell(message);
    },

    open(): () => void {
      void load();
      const tell = () => void tellFollowers();
      const ends = [
        onReturnToForeground(tell),
        watchRows({
          name: 'kelbo',
          tables: { kelbo_news: `user_id=eq.${workspace.kelbo.userId}` },
          onChange: tell,
          onGap: tell,
        }),
        missing.stop,
        tasks.close,
      ];
      return () => {
        for (const end of ends) end();
        beginLoad();
      };
    },
  };
}

export type Desk = ReturnType<typeof openDesk>;

/** For `useDraft`: what is typed in one capacity shows in no other. */
export const draftName = ({ acting, companyId }: ActingIdentity, form: string): string =>
  `kelbo:${companyId || acting?.capacity || 'own'}:${form}`;

const isOpenToAll = (name: SectionName) => sections[name].areas[0] === 'bn' && name !== 'Networks';

/**
 * Goes to a destination, with nothing open in it. Wait for it before you open something there. False if
 * an open registration could not be saved.
 */
export async function navigateWorkspace(
  { workspace, store, load, follow }: Desk,
  route: KelboRoute,
) {
  return runAfterRegistrationSave(workspace.kelbo.registrationLeave, () => {
    const isOtherArea = workspace.store.getState().route.area !== route.area;
    workspace.store.setState({ route });
    store.setState({ ...nothingOpen, notice: '', visit: {} });
    void (isOtherArea ? load() : follow());
  });
}

/** The same by name. False if the area has no such destination. */
export async function openDestination(
  desk: Desk,
  destination: string,
  area: KelboArea = desk.workspace.store.getState().route.area,
): Promise<boolean> {
  const route = findKelboRoute(area, destination);
  return route !== null && navigateWorkspace(desk, route);
}

export async function openOwnBusinesses(desk: Desk): Promise<boolean> {
  const isThere = await openDestination(desk, 'Settings', 'bn');
  if (isThere) desk.store.setState({ settingsPage: 'business' });
  return isThere;
}

export const select = ({ store }: Desk, selection: WorkspaceSelection | null) =>
  store.setState({ selection, notice: '' });

/** A room's part of the way back. Returns whether there was something to close. */
export type BackStep = (desk: Desk) => boolean;

/** One step back: closes the innermost thing that is open. */
export async function handleWorkspaceBack(desk: Desk, steps: readonly BackStep[]): Promise<void> {
  const { workspace, store } = desk;
  const { registrationLeave, store: kelbo } = workspace.kelbo;
  const { route, isPickerOpen } = workspace.store.getState();
  const { isMoreOpen, selection, settingsPage } = store.getState();
  if (registrationLeave.leave) {
    await runAfterRegistrationSave(registrationLeave, () => {}, 'back');
  } else if (isPickerOpen) workspace.closePicker();
  else if (isMoreOpen) store.setState({ isMoreOpen: false });
  else if (steps.some((goBack) => goBack(desk))) return;
  else if (selection) select(desk, null);
  else if (route.destination === 'Settings' && settingsPage) store.setState({ settingsPage: '' });
  else {
    const parent = getKelboParentRoute(route);
    if (parent) await navigateWorkspace(desk, parent);
    else kelbo.setState({ area: null });
  }
}

/**
 * State of a panel that ends with the next navigation, and with a refused capacity:
 *
 *     const branchForm = visitState(() => ({ name: '' }));
 *
 *     useStore(branchForm(desk), ({ name }) => name);
 */
export function visitState<State>(create: () => State): (desk: Desk) => StoreApi<State> {
  const storeOf = pageState(() => createStore(create));
  return ({ store }) => storeOf(store.getState().visit);
}
