import type { AlertButton } from '@/base/alerts/alertBus';
import { frame, type WorkspaceAlert } from './frame';
import type { Workspace } from './workspace.types';

/**
 * Shows an alert in place of the one before. Without buttons it says OK. A button hides it before it
 * acts, so that its action can show the next one.
 */
export function workspaceAlert(
  workspace: Workspace,
  type: WorkspaceAlert['type'],
  title: string,
  message: string,
  buttons: AlertButton[] = [],
): void {
  const hidingButtons = buttons.map((button) => ({
    ...button,
    onPress: () => {
      hideWorkspaceAlert(workspace);
      button.onPress?.();
    },
  }));
  frame.change(workspace, { alert: { type, title, message, buttons: hidingButtons } });
}

/** Before what was typed goes for good. */
export const askToDiscard = (workspace: Workspace, loss: string, discard: () => void): void =>
  workspaceAlert(workspace, 'warning', 'Discard these changes?', loss, [
    { text: 'Keep Writing', style: 'cancel' },
    { text: 'Discard', style: 'destructive', onPress: discard },
  ]);

export const hideWorkspaceAlert = (workspace: Workspace): void =>
  frame.change(workspace, { alert: null });
