/** The tags that a unit test's phone is kept awake by. */
export const heldTags = new Set<string>();

export const keepAwake = {
  async hold(tag: string): Promise<void> {
    heldTags.add(tag);
  },
  async release(tag: string): Promise<void> {
    heldTags.delete(tag);
  },
};
