import { useAppStore } from '@/store/appStore';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { useOpened } from '@/ui/useOpened';
import { openChat } from '..';
import { ErrorBoundary } from './ErrorBoundary';
import { chatName } from './header/chatName';
import { type ChatViewProps, OpenChat } from './OpenChat';

/** The key remounts the screen for another contact or account. */
export function ChatView(props: ChatViewProps) {
  const { contact, onBack } = props;
  const me = useAppStore((state) => state.user?.ovUserId ?? '');
  const conversation = contact.isGroup ? contact.uid : contact.ovUserId;
  return (
    <ErrorBoundary key={`${me} ${conversation}`} title={chatName(contact)} onBack={onBack}>
      <ChatWithSession me={me} {...props} />
    </ErrorBoundary>
  );
}

function ChatWithSession({ me, ...props }: ChatViewProps & { me: string }) {
  const chat = useOpened(() => openChat({ me, conversation: props.contact }));
  return (
    chat && (
      <>
        <OpenChat chat={chat} {...props} />
        <DoublePressShield />
      </>
    )
  );
}
