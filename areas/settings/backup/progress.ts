/**
 * Called with what the work is doing, and how much of that is done, from 0 to 1. Without a number
 * nobody knows.
 */
export type OnProgress = (step: string, share?: number) => void;
