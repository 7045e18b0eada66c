/*
 * Opens a session for the contact and draws the chat inside an error boundary, which offers a way
 * back and a retry if drawing fails. The account and the conversation together form the boundary's
 * key, and the session is opened below it.
 */
import { useAppStore } from '@/store/appStore';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { FailedScreen } from '@/ui/FailedScreen';
import { useOpened } from '@/ui/useOpened';
import { openChat } from '..';
import { chatName } from './header/chatName';
import { type ChatViewProps, OpenChat } from './OpenChat';

/** The key remounts the screen for another contact or account. */
export function ChatView(props: ChatViewProps) {
  const { contact, onBack } = props;
  const me = useAppStore((state) => state.user?.ovUserId ?? '');
  // Groups are told apart by uid, direct chats by the other person's ovUserId.
  const conversation = contact.isGroup ? contact.uid : contact.ovUserId;
  return (
    <ErrorBoundary
      key={`${me} ${conversation}`}
      instead={(retry) => (
        <FailedScreen
          title={chatName(contact)}
          message="This chat can't be shown right now."
          onBack={onBack}
          onRetry={retry}
        />
      )}
    >
      <ChatWithSession me={me} {...props} />
    </ErrorBoundary>
  );
}

function ChatWithSession({ me, ...props }: ChatViewProps & { me: string }) {
  // Sits below the keyed boundary, so a changed key mounts this component anew and the hook starts
  // over.
  const chat = useOpened(() => openChat({ me, conversation: props.contact }));
  // Nothing is drawn as long as useOpened has no session to give.
  return (
    chat && (
      <>
        <OpenChat chat={chat} {...props} />
        <DoublePressShield />
      </>
    )
  );
}
