import { useMainApp } from '@/navigation/feature/MainApp';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { type Partner, writeTo } from '../handshakes/writeTo';

/** Leads into the chat with the other side, or to becoming contacts. Nothing for people without an account. */
export function MessageButton({ partner }: { partner: Partner }) {
  const workspace = useWorkspace();
  const mainApp = useMainApp();
  const writing = useTask('The chat could not be opened.', { alertTitle: 'Chat Not Opened' });
  if (!partner.uid || partner.uid === workspace.me) return null;
  return (
    <Button
      compact
      kind="quiet"
      icon="chatbubble-outline"
      label="Message"
      busy={writing.isBusy}
      onPress={() => void writing.run(() => writeTo(workspace, mainApp, partner))}
    />
  );
}
