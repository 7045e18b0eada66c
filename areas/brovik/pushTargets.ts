import { type Fields, firstText } from '@/base/fields';
import { inbox, keptInbox } from '@/navigation/inbox';
import { type PushTargets, pushText, pushType } from '@/server/pushFields';
import { noticeTypes, targetOf } from './workspace/noticeTargets';

/** The tab from which the workspace is opened. */
const services = '/(tabs)/services' as const;

function openWorkspace(push: Fields) {
  const [target, record] = targetOf(pushType(push), push);
  const id = record && firstText(push, record);
  const isRequest = record === 'requestId';
  const left = [
    keptInbox.leave('BROVIK_PENDING_NOTIFICATION_TARGET', target),
    keptInbox.leave('BROVIK_PENDING_NOTIFICATION_REQUEST_ID', isRequest ? id : ''),
    keptInbox.leave('BROVIK_PENDING_NOTIFICATION_RECORD_ID', isRequest ? '' : id),
  ];
  // If they fail, the workspace opens on its first page.
  void Promise.allSettled(left).then(() =>
    inbox.leave({
      pendingOpenModule: {
        id: 'brovik-manager',
        news: pushText(push, 'noticeText') || 'There is something new.',
      },
    }),
  );
  return services;
}

export const brovikTargets: PushTargets = Object.fromEntries(
  [...noticeTypes, 'brovik', 'order'].map((type) => [type, openWorkspace]),
);
