/** Nobody refuses anything in unit tests. */
export const requestCallPermissions = async (): Promise<boolean> => true;
export const isRefused = async (_device: 'microphone' | 'camera'): Promise<boolean> => false;
export const hasCameraPermission = async (): Promise<boolean> => true;
