export const ORDER_STEPS = ['Cart', 'Address', 'Verify'];
