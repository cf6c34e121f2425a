/** Uploads go the way of every other request, so that a test can lose and repeat them. */
export const startUpload = null;
