import type { AlertButton } from '@/base/alerts/alertBus';
import type { TailorIdentity } from '../records/people/tailorIdentity';
import { slice } from './slices';
import type { BrovikTabKey, BrovikWorkspaceMode } from './tabs';
import type { Workspace } from './workspace.types';

export interface WorkspaceAlert {
  type: 'success' | 'info' | 'warning' | 'error';
  title: string;
  message: string;
  buttons: AlertButton[];
}

/** What covers the open tab. The first one that is set shows. */
interface OpenDetails {
  // The ids of records: their lists have them as they are now, and `useOpenRecord` finds them there.
  businessReceiptDetail: string | null;
  businessOfficialInvoiceDetail: string | null;
  clientCofraRequestDetail: string | null;
  clientProformaDetail: string | null;
  proformaPreview: string | null;
  requestDetail: string | null;
  orderDetail: string | null;
  clientDetail: string | null;
  /** The business whose finished works a client looks at. It may stand in no list. */
  tailorCatalog: TailorIdentity | null;
}

export type DetailName = keyof OpenDetails;
export type RecordName = Exclude<DetailName, 'tailorCatalog'>;

const noDetails: OpenDetails = {
  businessReceiptDetail: null,
  businessOfficialInvoiceDetail: null,
  clientCofraRequestDetail: null,
  clientProformaDetail: null,
  proformaPreview: null,
  requestDetail: null,
  orderDetail: null,
  clientDetail: null,
  tailorCatalog: null,
};

const onlyForBusinesses: readonly DetailName[] = [
  'businessReceiptDetail',
  'businessOfficialInvoiceDetail',
  'requestDetail',
];

interface FrameState extends OpenDetails {
  workspaceMode: BrovikWorkspaceMode;
  activeTab: BrovikTabKey;
  alert: WorkspaceAlert | null;
  /** What the phone kept has been read. */
  isRestored: boolean;
  /** What covers the tabs that people have left, by names such as "business-clients". */
  left: Readonly<Record<string, OpenDetails>>;
}

export const frame = slice<FrameState>('frame', () => ({
  workspaceMode: null,
  activeTab: 'dashboard',
  alert: null,
  isRestored: false,
  left: {},
  ...noDetails,
}));

/** On which side the person works at the moment. */
export const isBusiness = (workspace: Workspace): boolean =>
  frame.of(workspace).workspaceMode === 'business';
export const isClient = (workspace: Workspace): boolean =>
  frame.of(workspace).workspaceMode === 'individual';

type Place = Pick<FrameState, 'workspaceMode' | 'activeTab'>;

const nameOf = ({ workspaceMode, activeTab }: Place) => `${workspaceMode}-${activeTab}`;

/** Remembers what covers the open tab. What covered the next one is on the screen again, or closed. */
function leave(now: FrameState, next: Place): FrameState['left'] {
  const names = Object.keys(noDetails) as DetailName[];
  const details = Object.fromEntries(names.map((name) => [name, now[name]]));
  return {
    ...now.left,
    [nameOf(now)]: details as unknown as OpenDetails,
    [nameOf(next)]: noDetails,
  };
}

/** Shows the tab itself, on the side where the person works or on the other one. */
export const openTab = (
  workspace: Workspace,
  activeTab: BrovikTabKey,
  workspaceMode = frame.of(workspace).workspaceMode,
): void =>
  frame.change(workspace, (now) => {
    const next = { workspaceMode, activeTab };
    return { ...next, left: leave(now, next), ...noDetails };
  });

export function shownDetailOf(state: FrameState): DetailName | null {
  const names = Object.keys(noDetails) as DetailName[];
  const isAllowed = (name: DetailName) =>
    state.workspaceMode === 'business' || !onlyForBusinesses.includes(name);
  return names.find((name) => state[name] !== null && isAllowed(name)) ?? null;
}

/** A press on the tab bar: the tab is as it was left. Pressed again, it shows itself. */
export const pressTab = (workspace: Workspace, activeTab: BrovikTabKey): void =>
  frame.change(workspace, (now) => {
    const next = { workspaceMode: now.workspaceMode, activeTab };
    return {
      activeTab,
      left: leave(now, next),
      ...noDetails,
      ...(activeTab !== now.activeTab && now.left[nameOf(next)]),
    };
  });

/** The header's back control: to Home, and from there to the choice of a side. */
export function leaveTab(workspace: Workspace): void {
  frame.change(workspace, (now) =>
    now.activeTab === 'dashboard' && !shownDetailOf(now)
      ? { workspaceMode: null }
      : { activeTab: 'dashboard', ...noDetails },
  );
}

/** The phone's back action. False if there is nothing left to close but the workspace itself. */
export function goBack(workspace: Workspace): boolean {
  const state = frame.of(workspace);
  if (state.workspaceMode === null) return false;
  const detail = shownDetailOf(state);
  if (detail) frame.change(workspace, { [detail]: null });
  else leaveTab(workspace);
  return true;
}
