/*
 * Runs work items through `runWork`, feeds them partial states of the app, and looks at the alerts
 * asked for or the tags held. Each update is followed by a short wait, because the items act in
 * promises.
 */
import { type AppNow, runWork, type WorkItem } from '@/areas/account/work/workItem';
import { setBrovikAlertPresenter } from '@/base/alerts/alertBus';
import { setAppPhase } from '@/platform/app/appState.memory';
import { heldTags } from '@/platform/app/keepAwake.memory';
import { ringtone } from '@/platform/calls/ringtone';
import { createFullScreenCallPrompt, incomingCallKeepAwake } from './appWork';

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

function start(...items: WorkItem[]) {
  const work = runWork(items);
  return async (now: Partial<AppNow>) => {
    work.update(now as AppNow);
    await settled();
  };
}

test('the permission to cover the lock screen is asked for once, and only where it is missing', async () => {
  const asked: string[] = [];
  const end = setBrovikAlertPresenter(({ title }) => asked.push(title));
  const change = start(createFullScreenCallPrompt());
  const ready = { admitted: true, navigationReady: true, userId: 'ada' };
  // The ringtone module can't tell about the permission yet, so nothing is asked.
  await change(ready);
  let isAllowed = true;
  // The prompt reads these functions anew on each run, so adding them after the start is enough.
  Object.assign(ringtone!, {
    canUseFullScreenIntent: async () => isAllowed,
    openFullScreenIntentSettings: async () => {},
  });
  setAppPhase('active');
  await settled();
  expect(asked).toEqual([]);
  isAllowed = false;
  setAppPhase('active');
  await settled();
  // Whether it has asked is remembered by the item, not by one run, so stopping and starting again
  // must not repeat the question.
  await change({ ...ready, admitted: false });
  await change(ready);
  expect(asked).toEqual(['Enable full-screen incoming calls']);
  end();
});

test('the screen stays on for as long as a call rings', async () => {
  const change = start(incomingCallKeepAwake);
  await change({ incomingCallId: 'c1' });
  expect([...heldTags]).toEqual(['orvanta-incoming-call']);
  await change({ incomingCallId: '' });
  expect([...heldTags]).toEqual([]);
});
