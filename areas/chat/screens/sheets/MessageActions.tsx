import { StyleSheet } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { richMessagePlainFallback } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { copyText } from '@/platform/touch/clipboard';
import { reasonOf } from '@/server/requestErrors';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Sheet } from '@/ui/Sheet';
import { retryMessage } from '../..';
import { saveMessages } from '../../messages/savedMessages';
import { useChatScreen } from '../chatContext';
import { afterSheet } from './afterSheet';

interface MessageActionsProps {
  /** Null while the sheet is closed. */
  message: ChatMessage | null;
  onClose: () => void;
}

interface Action {
  label: string;
  icon: IconName;
  run: (message: ChatMessage) => void;
}

export function MessageActions({ message, onClose }: MessageActionsProps) {
  const { chat, reply } = useChatScreen();
  const canRetry = message?.status === 'failed' || message?.status === 'queued';
  const retry: Action = {
    label: 'Retry',
    icon: 'refresh',
    run: (failed) => void retryMessage(chat, failed),
  };
  const actions: Action[] = [
    { label: 'Copy', icon: 'copy-outline', run: handleCopyMessage },
    {
      label: 'Reply',
      icon: 'arrow-undo-outline',
      run: (message) => afterSheet(() => reply(message)),
    },
    {
      label: 'Save message',
      icon: 'bookmark-outline',
      run: (message) =>
        saveMessages(chat, [message]).catch((error) =>
          brovikAlertAlert('Message not saved', reasonOf(error)),
        ),
    },
    ...(canRetry ? [retry] : []),
  ];
  return (
    <Sheet visible={message !== null} title="Message" onClose={onClose}>
      <Card padded={false} style={styles.actions}>
        {actions.map(({ label, icon, run }, index) => (
          <ListRow
            inset
            key={label}
            title={label}
            separator={index > 0}
            leading={<Icon name={icon} size={22} color="softText" />}
            onPress={() => {
              onClose();
              if (message) run(message);
            }}
          />
        ))}
      </Card>
    </Sheet>
  );
}

function handleCopyMessage(message: ChatMessage): void {
  const text = richMessagePlainFallback(message);
  if (text) void copyText(text);
}

const styles = StyleSheet.create({
  actions: { marginHorizontal: -8 },
});
