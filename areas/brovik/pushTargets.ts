/*
 * Gives each notice type, and also 'brovik' and 'order', the same handler, which opens the
 * workspace at the push's target and returns the services tab.
 */
import { type Fields, firstText } from '@/base/fields';
import { leaveForWorkspace } from '@/navigation/leaveForWorkspace';
import { type PushTargets, pushText, pushType } from '@/server/pushFields';
import { noticeTypes, targetOf } from './workspace/noticeTargets';

/** The tab from which the workspace is opened. */
const services = '/(tabs)/services' as const;

function openWorkspace(push: Fields) {
  const [target, record] = targetOf(pushType(push), push);
  // Stays empty without a record name, and then goes out as `recordId`.
  const id = record && firstText(push, record);
  void leaveForWorkspace({
    target,
    [record === 'requestId' ? 'requestId' : 'recordId']: id,
    news: pushText(push, 'noticeText') || 'There is something new.',
  });
  return services;
}

export const brovikTargets: PushTargets = Object.fromEntries(
  [...noticeTypes, 'brovik', 'order'].map((type) => [type, openWorkspace]),
);
