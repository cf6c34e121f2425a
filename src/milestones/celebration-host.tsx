/** Will show the posters of goals and badges that were just reached. */
export const CelebrationHost = () => null;
