export const DeviceDetect = {
  isMac: (): boolean => navigator.userAgent.includes("Mac"),
};
