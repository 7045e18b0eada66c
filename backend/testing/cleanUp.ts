/** Runs once after all tests, in the process of `prepare`. */
export default async function cleanUp(): Promise<void> {
  await globalThis.releaseTestData?.();
}
