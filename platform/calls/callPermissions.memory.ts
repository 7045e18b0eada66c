/** Nobody refuses anything in unit tests. */
export const requestCallPermissions = async (): Promise<boolean> => true;
export const hasCameraPermission = async (): Promise<boolean> => true;
