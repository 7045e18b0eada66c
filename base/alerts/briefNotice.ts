import { createStore } from 'zustand/vanilla';

/** What the app shows for a moment, without a button. A new object for each time. */
export const briefNotice = createStore<{ shown: { text: string } | null }>(() => ({ shown: null }));

/** Says that something worked where one wouldn't see it. Failures need an alert, which stays. */
export const tellBriefly = (text: string): void => briefNotice.setState({ shown: { text } });
