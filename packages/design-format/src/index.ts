export const PER_INCH = 1 as number;
