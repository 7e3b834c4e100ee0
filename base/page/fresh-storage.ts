// Files of page tests share one browser page after another: each begins with nothing remembered.

localStorage.clear();
sessionStorage.clear();
