/*
 * Switches live captions for the current call and stores incoming words only while captions are
 * on.
 */
import { currentCall, show, stateOf } from './call';
import type { Call, CallEngine } from './callEngine.types';

/** The media server sends the words, if it understands speech. */
export function toggleLiveCaptions(engine: CallEngine): void {
  const call = currentCall(engine);
  if (!call) return;
  const liveCaptionsEnabled = !stateOf(call).liveCaptionsEnabled;
  // Clearing the text keeps old words from reappearing when captions return.
  show(call, { liveCaptionsEnabled, liveCaptionText: '' });
}

export function takeCaption(call: Call, liveCaptionText: string): void {
  if (!call.isOver && stateOf(call).liveCaptionsEnabled) show(call, { liveCaptionText });
}
