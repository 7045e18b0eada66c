import type { Fields } from '@/base/fields';
import { pushText, pushType } from '@/server/pushFields';
import { forgetCall } from './incoming/ringingCalls';
import { showMissedCall } from './missedCall';

/**
 * The call was answered or declined on another phone, or the caller gave up. Android's own ringing screen
 * gets the same push, but the app may ring without a connection that would tell it.
 */
export async function takeCallEnd(push: Fields): Promise<void> {
  forgetCall(pushText(push, 'call'));
  if (pushType(push) !== 'call_ended') await showMissedCall(push);
}
