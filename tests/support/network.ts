let online = true;

export const setOnline = (now: boolean) => void (online = now);

export const isOnline = async () => online;
