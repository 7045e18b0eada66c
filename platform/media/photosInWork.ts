import { createStore } from 'zustand/vanilla';

/** How many chosen photos are being made lighter, which takes an old phone seconds. */
export const photosInWork = createStore(() => ({ count: 0 }));

const add = (one: 1 | -1) => photosInWork.setState(({ count }) => ({ count: count + one }));

export async function withPhotoInWork<Result>(work: () => Promise<Result>): Promise<Result> {
  add(1);
  try {
    return await work();
  } finally {
    add(-1);
  }
}
