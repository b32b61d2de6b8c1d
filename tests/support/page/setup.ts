// Test files that run one after another share an origin, and stores read storage when their module loads.
localStorage.clear();
sessionStorage.clear();
