export * from './badges';
export * from './calls';
export * from './deepLinks';
export * from './documentSettings';
export * from './hostServices';
export * from './settings';
export * from './storeProxy';
export * from './windows';
