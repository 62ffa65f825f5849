import { addDays, format } from 'date-fns';

/** A day as records hold it, such as 2024-12-31. */
export const inDays = (days: number) => format(addDays(new Date(), days), 'yyyy-MM-dd');
export const pastDay = (daysAgo: number) => inDays(-daysAgo);
